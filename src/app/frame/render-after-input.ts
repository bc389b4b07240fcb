import { ApplicationRef, DestroyRef, inject } from '@angular/core';

/**
 * What a click or a key has changed is on screen, and has the focus, before the next one is handled. While the window is
 * busy several wait in a row, and a quick Enter would go to the button behind the question that it is meant for.
 */
export function renderAfterInput() {
  const application = inject(ApplicationRef);
  const listeners = new AbortController();
  inject(DestroyRef).onDestroy(() => listeners.abort());
  const render = (event: Event) => {
    const isHeldKey = event instanceof KeyboardEvent && event.repeat; // one picture for several is quicker
    if (event.isTrusted && !isHeldKey) application.tick();
  };
  for (const type of ['click', 'dblclick', 'contextmenu', 'keydown'])
    addEventListener(type, render, { signal: listeners.signal });
}
