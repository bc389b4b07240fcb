import { isRecord } from '#kit/values/is-record';
import type { JsonRecord, JsonSchema } from './json-schema.ts';

/**
 * Replaces the references in a schema with what they point to. A reference that leads nowhere, or back into itself,
 * leaves a schema without a type: only that field is missing from the form.
 */
export function dereference(schema: JsonSchema): JsonSchema {
  const byId = new Map(schemasWithId(schema));
  const resolved = new Map<unknown, unknown>();
  const resolving = new Set<unknown>();

  function resolve(part: unknown): unknown {
    if (typeof part !== 'object' || part === null) return part;
    if (resolved.has(part)) return resolved.get(part);
    if (resolving.has(part)) return {};
    resolving.add(part);
    const result = Array.isArray(part) ? part.map(resolve) : resolveRecord(part as JsonRecord);
    resolving.delete(part);
    resolved.set(part, result);
    return result;
  }

  function resolveRecord(part: JsonRecord): JsonRecord {
    const members = Object.fromEntries(Object.entries(part).map(([key, member]) => [key, resolve(member)]));
    const { $ref } = members;
    if (typeof $ref !== 'string') return members;
    delete members['$ref'];
    const target = byId.get($ref) ?? ($ref.startsWith('#') ? schemaAt(schema, $ref) : undefined);
    if (target === undefined || resolving.has(target))
      console.warn(`The schema reference "${$ref}" can't be resolved.`);
    return { ...members, ...(resolve(target) as JsonRecord | undefined) };
  }

  return resolve(schema) as JsonSchema;
}

function schemasWithId(part: unknown): [string, JsonRecord][] {
  if (Array.isArray(part)) return part.flatMap(schemasWithId);
  if (!isRecord(part)) return [];
  const inside = Object.values(part).flatMap(schemasWithId);
  return typeof part['$id'] === 'string' ? [[part['$id'], part], ...inside] : inside;
}

/** Finds the part of a schema that a reference like `#/$defs/fiber` points to. */
function schemaAt(schema: JsonSchema, reference: string): unknown {
  const steps = reference.split('/').slice(1);
  return steps.reduce<unknown>((part, step) => {
    const key = step.replaceAll('~1', '/').replaceAll('~0', '~');
    return typeof part === 'object' && part && Object.hasOwn(part, key) ? (part as JsonRecord)[key] : undefined;
  }, schema);
}
