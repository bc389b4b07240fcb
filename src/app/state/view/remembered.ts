import { effect, signal, type WritableSignal } from '@angular/core';

/** A signal that keeps its value in the page's storage under `key`; `read` answers nothing for a text it can't use. */
export function remembered<Value>(
  key: string,
  initial: Value,
  read: (text: string) => Value | undefined,
): WritableSignal<Value> {
  const text = localStorage.getItem(key);
  const value = signal((text ? read(text) : undefined) ?? initial);
  let stored = String(value());
  effect(() => {
    const now = String(value());
    if (now !== stored) localStorage.setItem(key, (stored = now)); // an untouched default stays free to change
  });
  return value;
}
