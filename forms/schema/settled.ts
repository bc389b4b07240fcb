import { isRecord } from '#kit/values/is-record';
import { effectiveSchema } from './effective.ts';
import { type JsonRecord, type JsonSchema, primaryType } from './json-schema.ts';

/** The alternatives of a schema that the user has chosen, by index. */
export interface Choices {
  readonly oneOf: number | null;
  readonly anyOf: readonly boolean[];
}
const noChoices: Choices = { oneOf: null, anyOf: [] };

/**
 * Returns the schema that applies to a record or list with the user's choices. Members that this schema no longer has
 * must not decide its conditions, so it is determined again without them, until none is left.
 */
export function settledSchema(schema: JsonSchema, value: unknown, chosen: Choices = noChoices): JsonSchema {
  const effective = effectiveSchema(schema, value);
  const { anyOf, oneOf } = effective;
  const alternatives = [
    ...(anyOf?.filter((_, index) => chosen.anyOf[index]) ?? []),
    ...(oneOf?.filter((_, index) => index === chosen.oneOf) ?? []),
  ];
  const withChoices = alternatives.length
    ? { ...effectiveSchema({ ...effective, allOf: alternatives }, value), anyOf, oneOf }
    : effective;
  const members = isRecord(value) ? declaredMembers(withChoices, value) : value;
  return members === value ? withChoices : settledSchema(schema, members, chosen);
}

/** Returns the members of a record that its schema declares or allows; the same object if these are all. */
export function declaredMembers(schema: JsonSchema, record: JsonRecord): JsonRecord {
  const { properties, patternProperties = {}, additionalProperties } = schema;
  if (primaryType(schema) !== 'object' || !properties || additionalProperties) return record;
  const entries = Object.entries(record);
  const known = entries.filter(([key]) => Object.hasOwn(properties, key) || matchesAny(patternProperties, key));
  return known.length === entries.length ? record : Object.fromEntries(known);
}

export const matchesAny = (patterns: object, key: string): boolean =>
  Object.keys(patterns).some((pattern) => matches(pattern, key));

/** As in the standard, a pattern may match anywhere in the text. An invalid one matches nothing. */
export function matches(pattern: string, text: string): boolean {
  try {
    return new RegExp(pattern, 'u').test(text);
  } catch {
    return false;
  }
}
