import { signal } from '@angular/core';
import { dereference } from '../schema/dereference.ts';
import type { FormOptions } from './options.ts';
import { DynamicPropertyInternal } from './property.ts';

/** Creates the properties of a form. Returns undefined when there is no schema. */
export function rootProperty(options: FormOptions): DynamicPropertyInternal | undefined {
  if (!options.schema) return undefined;
  const schema = dereference(options.schema);
  const value = signal(options.value);
  const binding = { value, set: (changed: unknown) => value.set(changed) };
  return new DynamicPropertyInternal(options, { key: () => undefined, schema: () => schema, binding });
}
