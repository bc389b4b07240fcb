import { isRecord } from '#kit/values/is-record';
import { effectiveSchema } from './effective.ts';
import { type JsonRecord, type JsonSchema, primaryType } from './json-schema.ts';

/** Which alternatives of a schema the user has chosen. */
export interface Choices {
  readonly oneOf: number | null;
  readonly anyOf: readonly boolean[];
}
const noChoices: Choices = { oneOf: null, anyOf: [] };

/**
 * What holds for a record or list with these choices. Members that are no longer part of the schema decide nothing, so it
 * is asked again without them.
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

/** The members that a schema knows or allows; the same record when these are all. */
export function declaredMembers(schema: JsonSchema, record: JsonRecord): JsonRecord {
  const { properties, patternProperties = {}, additionalProperties } = schema;
  if (primaryType(schema) !== 'object' || !properties || additionalProperties) return record;
  const entries = Object.entries(record);
  const known = entries.filter(([key]) => Object.hasOwn(properties, key) || matchesAny(patternProperties, key));
  return known.length === entries.length ? record : Object.fromEntries(known);
}

export const matchesAny = (patterns: object, key: string): boolean =>
  Object.keys(patterns).some((pattern) => matches(pattern, key));

/** As the standard has it: anywhere in the text. A pattern that is none matches nothing. */
export function matches(pattern: string, text: string): boolean {
  try {
    return new RegExp(pattern, 'u').test(text);
  } catch {
    return false;
  }
}
