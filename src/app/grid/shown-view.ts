import type { GridApi, IRowNode } from 'ag-grid-community';
import type { ResultsGridRow } from '#cdm';
import type { ShownColumn } from '../state/shared/grid-view.ts';

export function shownRows(grid: GridApi<ResultsGridRow>): ResultsGridRow[] {
  const rows: ResultsGridRow[] = [];
  grid.forEachNodeAfterFilterAndSort(({ data }) => data && rows.push(data));
  return rows;
}

export const shownColumns = (grid: GridApi<ResultsGridRow>): ShownColumn[] =>
  grid.getAllDisplayedColumns().flatMap((column) => {
    const { context, headerName = '' } = column.getColDef();
    return context ? { ...(context as Pick<ShownColumn, 'field' | 'zeroAsDash'>), headerName } : [];
  });

export function isInView(grid: GridApi, { rowTop, rowHeight }: IRowNode): boolean {
  const { top, bottom } = grid.getVerticalPixelRange();
  return typeof rowTop === 'number' && rowTop >= top && rowTop + (rowHeight ?? 0) <= bottom;
}

/** Menus and filters stand at their column: they can't stay when it moves away. */
export function closePopups(grid: GridApi) {
  if (!document.querySelector('.ag-popup')) return;
  grid.hidePopupMenu();
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
}
