import { isRecord } from '#kit/values/is-record';
import { isValid } from './is-valid.ts';
import { type JsonSchema, schemaOf } from './json-schema.ts';

/** Returns the schema that applies to a value: conditions are decided, and `allOf` is merged in. */
export function effectiveSchema(schema: JsonSchema, value: unknown): JsonSchema {
  if (!schema.if && !schema.allOf) return schema; // not a copy: `isValid` keeps one validator for each object
  const { if: condition, then: consequence, else: otherwise, allOf = [], ...own } = schema;
  const empty = schema.type === 'array' ? [] : {};
  const branch = condition && (isValid(condition, value ?? empty) ? consequence : otherwise);
  const parts = branch ? [branch, ...allOf] : allOf;
  return parts.reduce<JsonSchema>((merged, part) => mergeSchemas(merged, effectiveSchema(part, value)), own);
}

/** Combines two schemas. Where they contradict each other, the second one wins. */
export function mergeSchemas(base: JsonSchema, extra: JsonSchema): JsonSchema {
  const merged: { -readonly [Keyword in keyof JsonSchema]: JsonSchema[Keyword] } = { ...base, ...extra };
  if (base.properties && extra.properties) merged.properties = mergeMembers(base.properties, extra.properties);
  if (base.patternProperties && extra.patternProperties)
    merged.patternProperties = mergeMembers(base.patternProperties, extra.patternProperties);
  if (isRecord(base.items) && isRecord(extra.items)) merged.items = mergeSchemas(base.items, extra.items);
  if (base.required && extra.required) merged.required = [...new Set([...base.required, ...extra.required])];
  if (base._ext_ && extra._ext_) merged._ext_ = { ...base._ext_, ...extra._ext_ };
  if (base.allOf && extra.allOf) merged.allOf = [...base.allOf, ...extra.allOf];
  if (base.if && extra.if) {
    const { if: condition, then: consequence, else: otherwise } = base;
    merged.allOf = [{ if: condition, then: consequence, else: otherwise }, ...(merged.allOf ?? [])];
    merged.then = extra.then;
    merged.else = extra.else;
  }
  return merged;
}

type Members = NonNullable<JsonSchema['properties']>;

const mergeMembers = (base: Members, extra: Members): Members => ({
  ...base,
  ...Object.fromEntries(
    Object.entries(extra).map(([key, schema]) => [
      key,
      Object.hasOwn(base, key) ? mergeSchemas(schemaOf(base[key]), schemaOf(schema)) : schema,
    ]),
  ),
});
