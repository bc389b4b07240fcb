import type { ColDef, ColGroupDef, ColumnState } from 'ag-grid-community';
import type { ResultsGridRow } from '#cdm';
import type { GridColumnState } from '#bridge/db';

/** Columns by which users tell results apart. They come before the measured values. */
const leadingIds = new Set(['common_location', 'common_timestamp', 'common_status']);

/**
 * Returns order, width and visibility of all columns while results of `types` are shown. First come the columns that
 * tell results apart, with several types also the name of the test; then the measured values of each type, then the
 * other common columns. The saved `layout` takes precedence; a column that it lacks is inserted beside its neighbour.
 */
export function layoutFor(
  groups: readonly ColGroupDef<ResultsGridRow>[],
  types: readonly string[],
  layout: readonly GridColumnState[],
  hasSeveralTypes = false,
): ColumnState[] {
  const columnsOf = (type: string) =>
    (groups.find(({ groupId }) => groupId === type)?.children ?? []) as ColDef<ResultsGridRow>[];
  const idsOf = (columns: ColDef<ResultsGridRow>[]) => columns.flatMap(({ colId }) => colId ?? []);
  const columns = groups.flatMap(({ groupId }) => columnsOf(groupId ?? ''));
  const shownIdsOf = (type: string) => idsOf(columnsOf(type).filter(({ hide }) => !hide));

  const isLeading = (id: string) => leadingIds.has(id) || (hasSeveralTypes && id === 'common_test');
  const commonIds = shownIdsOf('Common');
  const shownGroups = [commonIds.filter(isLeading), ...types.map(shownIdsOf), commonIds.filter((id) => !isLeading(id))];
  const shownIds = new Set(shownGroups.flat());
  const savedStates = new Map(layout.map((state) => [state.colId, state]));
  const order = layout.map(({ colId }) => colId).filter((id) => shownIds.has(id));
  let endOfPreviousGroups = 0;
  for (const ids of shownGroups) {
    ids.forEach((id, index) => {
      if (savedStates.has(id)) return;
      const previousId = ids[index - 1];
      const firstSavedId = ids.find((other) => savedStates.has(other));
      const startOfGroup = firstSavedId ? order.indexOf(firstSavedId) : endOfPreviousGroups;
      order.splice(previousId ? order.indexOf(previousId) + 1 : startOfGroup, 0, id);
    });
    endOfPreviousGroups = Math.max(endOfPreviousGroups, ...ids.map((id) => order.indexOf(id) + 1));
  }

  // Always gives `width` and `pinned`: without them the grid would keep those of the previous project.
  const columnsById = new Map(columns.map((column) => [column.colId, column]));
  return [
    ...order.map((colId) => {
      const column = columnsById.get(colId);
      const { width = column?.width, pinned } = savedStates.get(colId) ?? {};
      return { colId, hide: false, width, pinned: pinned ?? column?.pinned ?? null };
    }),
    ...idsOf(columns)
      .filter((id) => !shownIds.has(id))
      .map((colId) => ({ colId, hide: true })),
  ];
}
