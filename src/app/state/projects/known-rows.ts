import type { ResultsGridRow } from '#cdm';

/**
 * Rows of results that did not change stay the very objects they were, with the measurement columns that were loaded
 * for them, so that the grid redraws only what is new.
 */
export function keepLoadedRows(shown: readonly ResultsGridRow[], loaded: readonly ResultsGridRow[]): ResultsGridRow[] {
  const known = new Map(shown.map((row) => [row.id, row]));
  return loaded.map((row) => {
    const old = known.get(row.id);
    return old?.rev === row.rev && !old._lazyLoadEnabled ? old : row;
  });
}

/** Puts what was written in place of the rows of these results: new ones last, and none for what is gone. */
export function replaceRows(
  shown: readonly ResultsGridRow[],
  results: readonly string[],
  written: readonly ResultsGridRow[],
): ResultsGridRow[] {
  const changed = new Set(results);
  const coming = new Map(written.map((row) => [row.id, row]));
  const kept = shown.flatMap((row) => {
    const now = changed.has(row.id) ? coming.get(row.id) : row;
    coming.delete(row.id);
    return now ?? [];
  });
  return [...kept, ...coming.values()];
}
