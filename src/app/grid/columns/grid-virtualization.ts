import type { GridApi, GridOptions } from 'ag-grid-community';
import { isSwitchedOn } from '../../state/performance/feature-switches.ts';

/** Rows drawn beyond those in view, above and below. */
const ROW_BUFFER = 10;

export const isVirtualizationEnabled = () => isSwitchedOn('useVirtualization');

/** For a grid of many rows, when it is made: it draws only what is in view. */
export const getVirtualizationSettings = (): GridOptions =>
  isVirtualizationEnabled()
    ? { rowBuffer: ROW_BUFFER, suppressColumnMoveAnimation: true }
    : { suppressRowVirtualisation: true, suppressColumnVirtualisation: true, suppressMaxRenderedRowRestriction: true };

/** The same for a grid that already stands, as far as it can still be changed. */
export function applyVirtualizationToGrid(grid: Pick<GridApi, 'setGridOption'>) {
  if (isVirtualizationEnabled()) grid.setGridOption('rowBuffer', ROW_BUFFER);
}

export function logGridPerformance(operation: string, rowCount: number, durationMs: number) {
  if (!isVirtualizationEnabled()) return;
  const perRow = (durationMs / rowCount).toFixed(2);
  console.log(`[Grid Performance] ${operation}: ${rowCount} rows in ${durationMs.toFixed(2)}ms (${perRow}ms per row)`);
}
