import type { ResultsGridRow } from '#cdm';

/**
 * Rows of results that did not change stay the very objects they were, with the measurement columns that were loaded
 * for them, so that the grid redraws only what is new. A result that comes twice shows once.
 */
export function keepLoadedRows(shown: readonly ResultsGridRow[], loaded: readonly ResultsGridRow[]): ResultsGridRow[] {
  const known = new Map(shown.map((row) => [row.id, row]));
  const rows = new Map<string, ResultsGridRow>();
  for (const row of loaded) {
    const old = known.get(row.id);
    if (!rows.has(row.id)) rows.set(row.id, old?.rev === row.rev && !old._lazyLoadEnabled ? old : row);
  }
  return [...rows.values()];
}
