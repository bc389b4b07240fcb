import { effect, signal, type WritableSignal } from '@angular/core';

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

/** A signal that keeps its value in the page's storage under `key`; `read` returns nothing for a text it can't use. */
function remembered<Value>(
  key: string,
  initial: Value,
  read: (text: string) => Value | undefined,
): WritableSignal<Value> {
  const text = localStorage.getItem(key);
  const value = signal((text ? read(text) : undefined) ?? initial);
  let stored = String(value());
  effect(() => {
    const now = String(value());
    if (now === stored) return; // an untouched default stays free to change
    localStorage.setItem(key, now);
    stored = now;
  });
  return value;
}
