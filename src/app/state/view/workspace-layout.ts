import { effect, signal, type WritableSignal } from '@angular/core';

/** Returns undefined for a pane that was almost closed, so that it opens in its usual size. */
function readPercent(text: string): number | undefined {
  const percent = Number(text);
  return percent >= 10 && percent <= 90 ? percent : undefined;
}
const readFlag = (text: string) => text === 'true';

/** How the working area is divided. All of it is stored for the next start, except `isExpanded`. */
export function workspaceLayout() {
  return {
    /** Width of the project tree, in percent. */
    navigationSize: remembered('menuGridAreaSize1', 16, readPercent),
    isNavigationCollapsed: remembered('navPanelCollapsed', false, readFlag),
    /** Size of the results grid in percent, or undefined until the user has changed it. The details take the rest. */
    gridSize: remembered<number | undefined>('splitAreaSize1', undefined, readPercent),
    /** "horizontal" puts the details beside the grid, "vertical" below it. */
    selectedViewDirection: remembered<'vertical' | 'horizontal'>('selectedViewDirection', 'horizontal', (text) =>
      text === 'vertical' ? text : undefined,
    ),
    /** Whether the details are maximised, in place of tree and grid. */
    isExpanded: signal(false),
  };
}

/** Returns a signal that keeps its value in the page's storage. `read` returns undefined for an invalid text. */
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
    if (text === lastText) return; // defaults aren't stored, so that a later version can change them
    localStorage.setItem(key, text);
    lastText = text;
  });
  return value;
}
