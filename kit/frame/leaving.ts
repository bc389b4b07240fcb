import { DestroyRef, inject } from '@angular/core';

/**
 * For changes that the user saves with a button, and for running work: while `isUnsaved` returns true, the browser asks
 * the user before the window closes or reloads. Call it where `inject` works.
 */
export const askBeforeLeaving = (isUnsaved: () => boolean): void =>
  beforeLeaving((leaving) => {
    if (isUnsaved()) leaving.preventDefault();
  });

/**
 * For fields that are saved without a button: before the window closes or reloads, `store` sends the typed text to the
 * host, so the user need not be asked. It must send at once: later calls are lost. Call it where `inject` works.
 */
export const storeBeforeLeaving = (store: () => void): void => beforeLeaving(store);

function beforeLeaving(listener: (leaving: BeforeUnloadEvent) => void): void {
  addEventListener('beforeunload', listener);
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', listener));
}
