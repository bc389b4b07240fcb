import { ElementRef, inject } from '@angular/core';
import type { ColDef, GridApi, IRowNode, MultiRowSelectionOptions, SelectionColumnDef } from 'ag-grid-community';

/**
 * Returns the options for selecting several rows, by clicks, check boxes and keys. The column with the check boxes
 * handles the same keys as the other columns.
 */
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

/** Selects the displayed rows from one to another, and no others. The grid reports this as done by the user. */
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
  // selects `from` once more: a later click with Shift extends from the row that was selected last
  grid.setNodesSelected({ nodes: [from], newValue: true, source: 'api' });
}

/**
 * Selects these rows, and no others. `source` tells listeners of the grid who did it: "api" is the program,
 * "rowClicked" the user.
 */
export function selectOnly(grid: GridApi, nodes: readonly IRowNode[], source: 'api' | 'rowClicked') {
  const wanted = new Set(nodes);
  const others = grid.getSelectedNodes().filter((node) => !wanted.has(node));
  if (others.length) grid.setNodesSelected({ nodes: others, newValue: false, source });
  const missing = nodes.filter((node) => !node.isSelected());
  if (missing.length) grid.setNodesSelected({ nodes: missing, newValue: true, source });
}

export const areSameIds = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every((id, index) => id === other[index]);

/**
 * Calls `publish` right after each click and key in the grid of the calling component. The grid reports a selection by
 * a timer, which the next click or key can overtake while the window is busy. A command would then act on other rows.
 */
export function afterClicksAndKeys(publish: () => void) {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  for (const type of ['click', 'keydown']) element.addEventListener(type, publish);
}

/**
 * Returns the selected rows in the order of the grid. Deselects those that a filter hides: users must not change what
 * they don't see.
 */
export function selectedInView<Row>(grid: GridApi<Row>): IRowNode<Row>[] {
  const selected = grid.getSelectedNodes();
  const nodes = selected.filter(({ displayed }) => displayed);
  if (nodes.length < selected.length) selectOnly(grid, nodes, 'api');
  return nodes.sort((one, other) => (one.rowIndex ?? 0) - (other.rowIndex ?? 0));
}
