import { ApplicationRef, DestroyRef, inject } from '@angular/core';

/**
 * Updates the screen after each click and key, before the next one is handled. When the window is busy, several of them
 * wait: if a click opens a question, the Enter after it must answer the question, not press the same button again.
 */
export function renderAfterInput() {
  const application = inject(ApplicationRef);
  const listeners = new AbortController();
  inject(DestroyRef).onDestroy(() => listeners.abort());
  const render = (event: Event) => {
    const isHeldKey = event instanceof KeyboardEvent && event.repeat; // an update for each repeat would be slow
    if (event.isTrusted && !isHeldKey) application.tick();
  };
  for (const type of ['click', 'dblclick', 'contextmenu', 'keydown'])
    addEventListener(type, render, { signal: listeners.signal });
}
