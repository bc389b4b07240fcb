import { effect, signal, type WritableSignal } from '@angular/core';

/** A pane that was almost closed comes back in its usual size. */
function readPercent(text: string): number | undefined {
  const percent = Number(text);
  return percent >= 10 && percent <= 90 ? percent : undefined;
}
const readFlag = (text: string) => text === 'true';

/** How the working area is divided. All but the maximised details comes back at the next start. */
export function workspaceLayout() {
  return {
    /** Percent of the width that the project tree takes. */
    navigationSize: remembered('menuGridAreaSize1', 16, readPercent),
    isNavigationCollapsed: remembered('navPanelCollapsed', false, readFlag),
    /** Percent that the results grid takes, once the user has chosen; the details have the rest. */
    gridSize: remembered<number | undefined>('splitAreaSize1', undefined, readPercent),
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
  const storedText = localStorage.getItem(key);
  const value = signal((storedText ? read(storedText) : undefined) ?? initial);
  let lastText = String(value());
  effect(() => {
    const text = String(value());
    if (text === lastText) return; // an untouched default stays free to change
    localStorage.setItem(key, text);
    lastText = text;
  });
  return value;
}
