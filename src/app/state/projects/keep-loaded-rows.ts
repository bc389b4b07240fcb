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
