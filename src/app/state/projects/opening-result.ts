import { effect } from '@angular/core';
import { storeBeforeLeaving } from '#kit/frame/leaving';
import { storedValue } from '#kit/values/stored-value';
import { OPENING_RESULTS } from '../storage-copy.ts';

/** If the page still runs this long after a result was loaded, drawing the details has not crashed it. */
const DRAWN_AFTER_MS = 1000;

/**
 * Remembers in the page's storage which result is being opened. If its details crash the window, the next window knows
 * which result it was.
 */
export function openingResult(shownId: () => string | undefined, isLoading: () => boolean) {
  const stored = storedValue(OPENING_RESULTS);
  const failedIds = new Set<unknown>(Array.isArray(stored) ? stored : []);
  const rememberOpening = (...ids: string[]) =>
    localStorage.setItem(OPENING_RESULTS, JSON.stringify([...failedIds, ...ids]));

  let drawnId: string | undefined;
  effect((onCleanup) => {
    const id = shownId();
    if (id === drawnId) return; // the same result is loaded again after an edit
    drawnId = undefined;
    if (!id) return rememberOpening();
    if (isLoading()) return rememberOpening(id);
    const timer = setTimeout(() => {
      drawnId = id;
      failedIds.delete(id);
      rememberOpening();
    }, DRAWN_AFTER_MS);
    onCleanup(() => clearTimeout(timer));
  });
  storeBeforeLeaving(() => rememberOpening()); // otherwise closing the window would look like a crash

  return {
    /** Whether this result crashed the window the last time. If so, it is only opened when the user selects it. */
    hasBroughtWindowDown: (id: string) => failedIds.has(id),
  };
}
