import type { GridApi, IRowNode } from 'ag-grid-community';

/** Selects the displayed rows from one place to another, and no others. */
export function selectRange(grid: GridApi, from: number, to: number) {
  const nodes: IRowNode[] = [];
  for (let place = Math.min(from, to); place <= Math.max(from, to); place++) {
    const node = grid.getDisplayedRowAtIndex(place);
    if (node) nodes.push(node);
  }
  selectOnly(grid, nodes, 'rowClicked');
}

/** `source` tells the grid's listeners who did it: "api" for the program, "rowClicked" for the user. */
export function selectOnly(grid: GridApi, nodes: readonly IRowNode[], source: 'api' | 'rowClicked') {
  const wanted = new Set(nodes);
  const others = grid.getSelectedNodes().filter((node) => !wanted.has(node));
  if (others.length) grid.setNodesSelected({ nodes: others, newValue: false, source });
  const missing = nodes.filter((node) => !node.isSelected());
  if (missing.length) grid.setNodesSelected({ nodes: missing, newValue: true, source });
}
