import type { GridApi, IRowNode } from 'ag-grid-community';

/** The selected result stays in view when the grid becomes lower, as another layout has it. */
export function keepInView(grid: GridApi) {
  let height = 0; // of the rows in view
  grid.addEventListener('gridSizeChanged', () => {
    const { top, bottom } = grid.getVerticalPixelRange();
    const [only, ...others] = grid.getSelectedNodes();
    const wasInView = only && !others.length && isBetween(top, top + height, only);
    if (bottom - top < (only?.rowHeight ?? 0)) return; // maximised details hide the grid
    if (wasInView && !isBetween(top, bottom, only)) grid.ensureNodeVisible(only);
    height = bottom - top;
  });
}

export function isInView(grid: GridApi, node: IRowNode) {
  const { top, bottom } = grid.getVerticalPixelRange();
  return isBetween(top, bottom, node);
}

const isBetween = (top: number, bottom: number, { rowTop, rowHeight }: IRowNode) =>
  rowTop !== null && rowTop >= top && rowTop + (rowHeight ?? 0) <= bottom;
