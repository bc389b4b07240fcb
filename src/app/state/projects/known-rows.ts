import type { ResultsGridRow } from '#cdm';

/**
 * Returns the loaded rows. For a result that has not changed, it returns the row object that is already shown, which
 * has the measurement columns and doesn't need to be drawn again.
 */
export function keepLoadedRows(shown: readonly ResultsGridRow[], loaded: readonly ResultsGridRow[]): ResultsGridRow[] {
  const shownById = new Map(shown.map((row) => [row.id, row]));
  return loaded.map((row) => {
    const shownRow = shownById.get(row.id);
    return shownRow?.rev === row.rev && !shownRow._lazyLoadEnabled ? shownRow : row;
  });
}

/**
 * Replaces the rows of `results` by the `written` ones. New rows come last. A result without a written row was deleted
 * or moved away, so its row is removed.
 */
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
