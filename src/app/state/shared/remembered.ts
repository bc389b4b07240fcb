import { effect, signal, type WritableSignal } from '@angular/core';

/** A signal that keeps its value in the page's storage under `key`; `read` answers nothing for a text it can't use. */
export function remembered<Value>(
  key: string,
  initial: Value,
  read: (text: string) => Value | undefined,
): WritableSignal<Value> {
  const text = localStorage.getItem(key);
  const value = signal((text ? read(text) : undefined) ?? initial);
  effect(() => localStorage.setItem(key, String(value())));
  return value;
}
