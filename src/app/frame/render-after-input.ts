import { ApplicationRef, DestroyRef, inject } from '@angular/core';

/**
 * Updates the screen after each click and key, before the next one is handled. Several of them wait in a row while the
 * window is busy. A quick Enter that is meant for a question would then press the button that has opened the question.
 */
export function renderAfterInput() {
  const application = inject(ApplicationRef);
  const listeners = new AbortController();
  inject(DestroyRef).onDestroy(() => listeners.abort());
  const render = (event: Event) => {
    const isHeldKey = event instanceof KeyboardEvent && event.repeat; // one update for several of them is faster
    if (event.isTrusted && !isHeldKey) application.tick();
  };
  for (const type of ['click', 'dblclick', 'contextmenu', 'keydown'])
    addEventListener(type, render, { signal: listeners.signal });
}
