import type { GridApi } from 'ag-grid-community';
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
