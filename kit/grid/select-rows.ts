import type { ColDef, GridApi, IRowNode, MultiRowSelectionOptions, SelectionColumnDef } from 'ag-grid-community';

/** Several rows are selected by clicks, check boxes and the keys that the columns have as well. */
export const severalRows = ({
  suppressKeyboardEvent,
  suppressHeaderKeyboardEvent,
}: ColDef): { rowSelection: MultiRowSelectionOptions; selectionColumnDef: SelectionColumnDef } => ({
  rowSelection: { mode: 'multiRow', enableClickSelection: true, selectAll: 'filtered', ctrlASelectsRows: true },
  selectionColumnDef: {
    width: 32,
    resizable: false,
    suppressHeaderMenuButton: true,
    pinned: 'left',
    suppressKeyboardEvent,
    suppressHeaderKeyboardEvent,
  },
});

/** Selects the displayed rows from one to another for the user, and no others. */
export function selectRange(grid: GridApi, from: IRowNode, to: IRowNode) {
  const fromIndex = from.rowIndex ?? 0;
  const toIndex = to.rowIndex ?? 0;
  const last = Math.max(fromIndex, toIndex);
  const nodes: IRowNode[] = [];
  for (let index = Math.min(fromIndex, toIndex); index <= last; index++) {
    const node = grid.getDisplayedRowAtIndex(index);
    if (node) nodes.push(node);
  }
  selectOnly(grid, nodes, 'rowClicked');
  grid.setNodesSelected({ nodes: [from], newValue: true, source: 'api' }); // a click with Shift selects from here
}

/** `source` tells the grid's listeners who did it: "api" for the program, "rowClicked" for the user. */
export function selectOnly(grid: GridApi, nodes: readonly IRowNode[], source: 'api' | 'rowClicked') {
  const wanted = new Set(nodes);
  const others = grid.getSelectedNodes().filter((node) => !wanted.has(node));
  if (others.length) grid.setNodesSelected({ nodes: others, newValue: false, source });
  const missing = nodes.filter((node) => !node.isSelected());
  if (missing.length) grid.setNodesSelected({ nodes: missing, newValue: true, source });
}

/** In the order of the grid. Rows that a filter hides are not selected: nobody changes what he doesn't see. */
export function selectedInView<Row>(grid: GridApi<Row>): IRowNode<Row>[] {
  const nodes = grid.getSelectedNodes().filter(({ displayed }) => displayed);
  selectOnly(grid, nodes, 'api');
  return nodes.sort((one, other) => (one.rowIndex ?? 0) - (other.rowIndex ?? 0));
}
