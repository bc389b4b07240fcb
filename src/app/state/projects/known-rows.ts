import type { ResultsGridRow } from '#cdm';

/**
 * Rows of results that did not change stay the very objects they were, with the measurement columns that were loaded
 * for them, so that the grid redraws only what is new.
 */
export function keepLoadedRows(shown: readonly ResultsGridRow[], loaded: readonly ResultsGridRow[]): ResultsGridRow[] {
  const shownById = new Map(shown.map((row) => [row.id, row]));
  return loaded.map((row) => {
    const shownRow = shownById.get(row.id);
    return shownRow?.rev === row.rev && !shownRow._lazyLoadEnabled ? shownRow : row;
  });
}

/** Puts what was written in place of the rows of these results: new ones last, and none for what is gone. */
export function replaceRows(
  shown: readonly ResultsGridRow[],
  results: readonly string[],
  written: readonly ResultsGridRow[],
): ResultsGridRow[] {
  const changedIds = new Set(results);
  const newRows = new Map(written.map((row) => [row.id, row]));
  const remaining = shown.flatMap((row) => {
    const current = changedIds.has(row.id) ? newRows.get(row.id) : row;
    newRows.delete(row.id);
    return current ?? [];
  });
  return [...remaining, ...newRows.values()];
}
