import { effect, inject } from '@angular/core';
import type { GridApi } from 'ag-grid-community';
import type { ResultsGridRow } from '#cdm';
import type { ShownColumn } from '#bridge/reports';
import { ProjectsService } from '../state/projects.service.ts';
import { SharedService } from '../state/view/shared.service.ts';

/** Publishes the rows and columns that the grid shows, for reports and for the buttons "Previous" and "Next". */
export function publishView(grid: GridApi<ResultsGridRow>) {
  const shared = inject(SharedService);
  const { getRows } = inject(ProjectsService);
  let isScheduled = false;

  /** Publishes only once for all the events that the grid fires in one turn of the event loop. */
  function publish() {
    if (isScheduled) return;
    isScheduled = true;
    queueMicrotask(() => {
      isScheduled = false;
      if (grid.isDestroyed()) return;
      const rows = shownRows(grid);
      shared.shownRows.set(rows);
      shared.hiddenRows.set(countRows(grid) - rows.length);
      shared.shownColumns.set(shownColumns(grid));
    });
  }
  grid.addEventListener('modelUpdated', publish);
  grid.addEventListener('displayedColumnsChanged', publish);
  effect(() => {
    getRows();
    publish();
  });
}

function shownRows(grid: GridApi<ResultsGridRow>): ResultsGridRow[] {
  const rows: ResultsGridRow[] = [];
  grid.forEachNodeAfterFilterAndSort(({ data }) => {
    if (data) rows.push(data);
  });
  return rows;
}

function countRows(grid: GridApi<ResultsGridRow>): number {
  let count = 0;
  grid.forEachNode(() => {
    count++;
  });
  return count;
}

/** Leaves out the column with the check boxes. */
const shownColumns = (grid: GridApi<ResultsGridRow>): ShownColumn[] =>
  grid.getAllDisplayedColumns().flatMap((column) => (column.getColDef().context as ShownColumn | undefined) ?? []);
