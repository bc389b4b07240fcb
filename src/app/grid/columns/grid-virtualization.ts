import type { GridApi, GridOptions } from 'ag-grid-community';
import { isSwitchedOn } from '../../state/performance/feature-switches.ts';

/** How many rows are drawn above and below those in view. */
const ROW_BUFFER = 10;

export const isVirtualizationEnabled = () => isSwitchedOn('useVirtualization');

/** Options for a new grid with many rows: it draws only what is in view, unless that was switched off. */
export const getVirtualizationSettings = (): GridOptions =>
  isVirtualizationEnabled()
    ? { rowBuffer: ROW_BUFFER, suppressColumnMoveAnimation: true }
    : { suppressRowVirtualisation: true, suppressColumnVirtualisation: true, suppressMaxRenderedRowRestriction: true };

/** Updates an existing grid. Of these options, only the row buffer can still be changed. */
export function applyVirtualizationToGrid(grid: Pick<GridApi, 'setGridOption'>) {
  if (isVirtualizationEnabled()) grid.setGridOption('rowBuffer', ROW_BUFFER);
}

export function logGridPerformance(operation: string, rowCount: number, durationMs: number) {
  if (!isVirtualizationEnabled()) return;
  const perRow = (durationMs / rowCount).toFixed(2);
  console.log(`[Grid Performance] ${operation}: ${rowCount} rows in ${durationMs.toFixed(2)}ms (${perRow}ms per row)`);
}
