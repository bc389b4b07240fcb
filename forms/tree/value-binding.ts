import { computed, type Signal, untracked } from '@angular/core';
import { isRecord } from '#kit/values/is-record';
import type { JsonRecord } from '../schema/json-schema.ts';
import type { DynamicPropertyInternal } from './property.ts';

export type Key = string | number;

/**
 * Reads and changes the value of a property. Most properties have no signal of their own: one signal holds the value of
 * the whole form.
 */
export interface ValueBinding {
  readonly value: Signal<unknown>;
  set(value: unknown): void;
}

/** Binds a property to a member of its parent's value. */
export const memberBinding = (parent: DynamicPropertyInternal, key: () => Key | undefined): ValueBinding => ({
  value: computed(() => memberOf(parent.value(), key())),
  set: (value) => untracked(() => parent.setValue(withMember(parent.value(), key(), value))),
});

function memberOf(container: unknown, key: Key | undefined): unknown {
  const isMember = typeof container === 'object' && container && key !== undefined && Object.hasOwn(container, key);
  return isMember ? (container as JsonRecord)[key] : undefined;
}

/** Returns a copy with this member, or without it when the value is `undefined`. */
function withMember(container: unknown, key: Key | undefined, value: unknown): unknown {
  if (typeof key === 'number') return Array.isArray(container) ? container.with(key, value) : container;
  if (key === undefined) return container;
  const members = isRecord(container) ? container : {};
  if (value !== undefined) return { ...members, [key]: value };
  return Object.fromEntries(Object.entries(members).filter(([name]) => name !== key));
}
