import type { GridApi } from 'ag-grid-community';

/** Menus and filters stand at their column: they can't stay when it moves away. */
export function closePopups(grid: GridApi) {
  if (!document.querySelector('.ag-popup')) return;
  grid.hidePopupMenu();
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true })); // for lists opened in a filter
}
