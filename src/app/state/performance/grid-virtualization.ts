import type { GridOptions } from 'ag-grid-community';
import { isSwitchedOn } from './feature-switches.ts';

export const isVirtualizationEnabled = () => isSwitchedOn('useVirtualization');

/** For a grid of many rows, when it is made: it draws only what is in view. */
export const getVirtualizationSettings = (): GridOptions =>
  isVirtualizationEnabled()
    ? { rowBuffer: 10, suppressColumnMoveAnimation: true }
    : { suppressRowVirtualisation: true, suppressColumnVirtualisation: true, suppressMaxRenderedRowRestriction: true };
