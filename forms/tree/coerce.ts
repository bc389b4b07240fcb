import { isRecord } from '#kit/values/is-record';
import { type JsonSchema, primaryType } from '../schema/json-schema.ts';

/** Converts an edited value to the type of its schema. Returns `null` when that is impossible. */
export function coerce(schema: JsonSchema, value: unknown): unknown {
  if (value === undefined || value === null || value === '') return value;
  const type = primaryType(schema);
  if (type === 'string') return typeof value === 'object' ? null : String(value);
  if (type === 'boolean') return { true: true, false: false }[String(value)] ?? null;
  if (type === 'number' || type === 'integer') return typeof value === 'boolean' ? null : numberOf(value);
  return value;
}

function numberOf(value: unknown): number | null {
  const text = String(value).trim();
  return text === '' || Number.isNaN(Number(text)) ? null : Number(text);
}

/** Whether a value is missing, an empty list, or a record whose members are all empty. */
export const isEmptyDeep = (value: unknown): boolean =>
  value === undefined ||
  value === null ||
  (Array.isArray(value) ? !value.length : isRecord(value) && Object.values(value).every(isEmptyDeep));
