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
  const failed = new Set<unknown>(Array.isArray(stored) ? stored : []);
  const remember = (...opening: string[]) => localStorage.setItem(STORAGE_KEY, JSON.stringify([...failed, ...opening]));

  let drawnId: string | undefined;
  effect((onCleanup) => {
    const id = shownId();
    if (id === drawnId) return; // it is read again after an edit
    drawnId = undefined;
    if (!id) return remember();
    if (isLoading()) return remember(id);
    const drawn = setTimeout(() => {
      drawnId = id;
      failed.delete(id);
      remember();
    }, DRAWN_AFTER_MS);
    onCleanup(() => clearTimeout(drawn));
  });
  storeBeforeLeaving(() => remember()); // a window that closes in order was not brought down

  return {
    /** Only the user opens such a result again. Once its details are drawn it is one like all others. */
    hasBroughtWindowDown: (id: string) => failed.has(id),
  };
}
