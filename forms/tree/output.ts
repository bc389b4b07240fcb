import { isRecord } from '#kit/values/is-record';
import { isValid } from '../schema/is-valid.ts';
import { isNullable, primaryType } from '../schema/json-schema.ts';
import { declaredMembers } from '../schema/settled.ts';
import type { DynamicPropertyInternal } from './property.ts';

/**
 * Returns the value for the host. It is the given one with the user's edits, but without members that the schema
 * doesn't have and empty values that it doesn't allow.
 */
export function outputOf(property: DynamicPropertyInternal): unknown {
  const schema = property.schema();
  const value = property.value();
  if (value === undefined) return undefined;
  if (value === null) return isNullable(schema) || schema.enum?.includes(null) ? null : absentValue(property);
  if (value === '') return isValid(schema, value) ? value : absentValue(property);

  const type = primaryType(schema);
  if (type === 'array' && Array.isArray(value)) return unlessEmpty(property, listOutput(property, value));
  return type === 'object' && isRecord(value) ? unlessEmpty(property, recordOutput(property, value)) : value;
}

/**
 * Returns undefined for an empty record or list, so that its parent leaves it out. It stays when it is required, or
 * when it was already empty before the edits and the schema allows that.
 */
function unlessEmpty(property: DynamicPropertyInternal, container: object): unknown {
  if (Object.keys(container).length || property.required() || property.isRoot()) return container;
  const isUnchanged = container === property.value();
  return isUnchanged && isValid(property.schema(), container) ? container : undefined;
}

/** In a list `null` stands for a missing entry, so that the others keep their positions. */
const absentValue = (property: DynamicPropertyInternal) => (property.isArrayItem() ? null : undefined);

function listOutput(property: DynamicPropertyInternal, list: readonly unknown[]): readonly unknown[] {
  const entries = property.members().map((item) => item.output() ?? null);
  return entries.every((entry, index) => entry === list[index]) ? list : entries;
}

function recordOutput(property: DynamicPropertyInternal, record: Readonly<Record<string, unknown>>) {
  const members = new Map(property.members().map((member) => [member.key(), member]));
  const before = Object.entries(declaredMembers(property.schema(), record));
  const after = before
    .map(([key, value]) => [key, members.has(key) ? members.get(key)!.output() : value] as const)
    .filter(([, value]) => value !== undefined);
  const isSame = after.length === Object.keys(record).length && after.every(([key, value]) => value === record[key]);
  return isSame ? record : Object.fromEntries(after);
}
