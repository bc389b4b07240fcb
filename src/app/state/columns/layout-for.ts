import type { ColDef, ColGroupDef, ColumnState } from 'ag-grid-community';
import type { ResultsGridRow } from '#cdm';
import type { GridColumnState } from '#bridge/db';

/**
 * Place, width and visibility of every column while results of `types` are shown: the common ones, then those of each
 * type. What the user has arranged goes before; a column new to his layout follows its usual neighbour.
 */
export function layoutFor(
  groups: readonly ColGroupDef<ResultsGridRow>[],
  types: readonly string[],
  layout: readonly GridColumnState[],
): ColumnState[] {
  const columnsOf = (type: string) =>
    (groups.find(({ groupId }) => groupId === type)?.children ?? []) as ColDef<ResultsGridRow>[];
  const idsOf = (columns: ColDef<ResultsGridRow>[]) => columns.flatMap(({ colId }) => colId ?? []);
  const columns = groups.flatMap(({ groupId }) => columnsOf(groupId ?? ''));

  const shown = ['Common', ...types].map((type) => idsOf(columnsOf(type).filter(({ hide }) => !hide)));
  const all = new Set(shown.flat());
  const saved = new Map(layout.map((state) => [state.colId, state]));
  const order = layout.map(({ colId }) => colId).filter((id) => all.has(id));
  for (const ids of shown)
    ids.forEach((id, index) => {
      if (saved.has(id)) return;
      const before = ids[index - 1];
      const firstArranged = ids.find((other) => saved.has(other));
      if (before) order.splice(order.indexOf(before) + 1, 0, id);
      else if (firstArranged) order.splice(order.indexOf(firstArranged), 0, id);
      else order.push(id);
    });

  // Widths are always named: the grid would keep those of the project before.
  const usualWidths = new Map(columns.map(({ colId, width }) => [colId, width]));
  return [
    ...order.map((colId) => {
      const { width = usualWidths.get(colId), pinned = null } = saved.get(colId) ?? {};
      return { colId, hide: false, width, pinned };
    }),
    ...idsOf(columns)
      .filter((id) => !all.has(id))
      .map((colId) => ({ colId, hide: true })),
  ];
}
