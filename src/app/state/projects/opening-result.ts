import { effect } from '@angular/core';
import { storeBeforeLeaving } from '#kit/frame/leaving';
import { storedValue } from '#kit/values/stored-value';

const STORAGE_KEY = 'openingResults';
/** A page that still runs this long after it has read a result has drawn its details. */
const DRAWN_AFTER_MS = 1000;

/**
 * Remembers in the page's storage which result is being opened. If its details bring the window down, the next page knows
 * which one it was.
 */
export function openingResult(shownId: () => string | undefined, isLoading: () => boolean) {
  const stored = storedValue(STORAGE_KEY);
  const failedIds = new Set<unknown>(Array.isArray(stored) ? stored : []);
  const rememberOpening = (...ids: string[]) =>
    localStorage.setItem(STORAGE_KEY, JSON.stringify([...failedIds, ...ids]));

  let drawnId: string | undefined;
  effect((onCleanup) => {
    const id = shownId();
    if (id === drawnId) return; // it is read again after an edit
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
  storeBeforeLeaving(() => rememberOpening()); // a window that closes in order was not brought down

  return {
    /** Only the user opens such a result again. Once its details are drawn it is one like all others. */
    hasBroughtWindowDown: (id: string) => failedIds.has(id),
  };
}
