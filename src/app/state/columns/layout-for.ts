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
  const shown = ['Common', ...types].flatMap(columnsOf).filter(({ hide }) => !hide);
  const saved = new Map(layout.map((state) => [state.colId, state]));
  const ids = shown.flatMap(({ colId }) => colId ?? []);

  const order = layout.map(({ colId }) => colId).filter((id) => ids.includes(id));
  ids.forEach((id, place) => {
    if (!saved.has(id)) order.splice(place ? order.indexOf(ids[place - 1]!) + 1 : 0, 0, id);
  });

  const hidden = groups.flatMap(({ groupId }) => columnsOf(groupId ?? '')).flatMap(({ colId }) => colId ?? []);
  return [
    ...order.map((colId) => ({ colId, hide: false, width: saved.get(colId)?.width, pinned: saved.get(colId)?.pinned })),
    ...hidden.filter((id) => !order.includes(id)).map((colId) => ({ colId, hide: true })),
  ];
}
