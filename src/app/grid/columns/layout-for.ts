import type { ColDef, ColGroupDef, ColumnState } from 'ag-grid-community';
import type { ResultsGridRow } from '#cdm';
import type { GridColumnState } from '#bridge/db';

/** Tell one result from another, and so stand before what was measured. */
const leading = new Set(['common_location', 'common_timestamp', 'common_status']);

/**
 * Place, width and visibility of every column while results of `types` are shown: what names a result, the measured
 * values of each type, then the other common ones. Among results of several types the test names them too. What the
 * user has arranged takes precedence; a column that their layout lacks follows its usual neighbour.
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
  const idsShown = (type: string) => idsOf(columnsOf(type).filter(({ hide }) => !hide));

  const isLeading = (id: string) => leading.has(id) || (hasSeveralTypes && id === 'common_test');
  const common = idsShown('Common');
  const shown = [common.filter(isLeading), ...types.map(idsShown), common.filter((id) => !isLeading(id))];
  const all = new Set(shown.flat());
  const saved = new Map(layout.map((state) => [state.colId, state]));
  const order = layout.map(({ colId }) => colId).filter((id) => all.has(id));
  let behind = 0; // the groups before
  for (const ids of shown) {
    ids.forEach((id, index) => {
      if (saved.has(id)) return;
      const before = ids[index - 1];
      const firstArranged = ids.find((other) => saved.has(other));
      const arranged = firstArranged ? order.indexOf(firstArranged) : behind;
      order.splice(before ? order.indexOf(before) + 1 : arranged, 0, id);
    });
    behind = Math.max(behind, ...ids.map((id) => order.indexOf(id) + 1));
  }

  // Widths and pins are always named: the grid would keep those of the project before.
  const usual = new Map(columns.map((column) => [column.colId, column]));
  return [
    ...order.map((colId) => {
      const { width = usual.get(colId)?.width, pinned } = saved.get(colId) ?? {};
      return { colId, hide: false, width, pinned: pinned ?? usual.get(colId)?.pinned ?? null };
    }),
    ...idsOf(columns)
      .filter((id) => !all.has(id))
      .map((colId) => ({ colId, hide: true })),
  ];
}
