import { signal } from '@angular/core';
import { remembered } from './remembered.ts';

/** A pane that was almost closed comes back in its usual size. */
const percent = (text: string) => (Number(text) >= 10 && Number(text) <= 90 ? Number(text) : undefined);
const flag = (text: string) => text === 'true';

/** How the working area is divided. All but the maximised details comes back at the next start. */
export function workspaceLayout() {
  return {
    /** Percent of the width that the project tree takes. */
    navigationSize: remembered('menuGridAreaSize1', 16, percent),
    isNavigationCollapsed: remembered('navPanelCollapsed', false, flag),
    /** Percent that the results grid takes, once the user has chosen; the details have the rest. */
    gridSize: remembered<number | undefined>('splitAreaSize1', undefined, percent),
    /** "horizontal" has the details beside the grid, "vertical" below it. */
    selectedViewDirection: remembered<'vertical' | 'horizontal'>('selectedViewDirection', 'horizontal', (text) =>
      text === 'vertical' ? text : undefined,
    ),
    /** The details take the place of tree and grid. */
    isExpanded: signal(false),
  };
}
