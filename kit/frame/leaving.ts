import { DestroyRef, inject } from '@angular/core';

/**
 * For what waits for a button, or is still under way: while `isUnsaved` returns true, the browser asks the user before the
 * window closes or loads anew. Call it where `inject` works.
 */
export const askBeforeLeaving = (isUnsaved: () => boolean): void =>
  beforeLeaving((leaving) => {
    if (isUnsaved()) leaving.preventDefault();
  });

/**
 * For fields that store by themselves what the user has typed: `store` sends it to the host. A call made at once arrives
 * before the page is gone, later ones don't; nobody needs to be asked. Call it where `inject` works.
 */
export const storeBeforeLeaving = (store: () => void): void => beforeLeaving(store);

function beforeLeaving(listener: (leaving: BeforeUnloadEvent) => void): void {
  addEventListener('beforeunload', listener);
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', listener));
}
