/*
 * Turns the members of a record that match `patternProperties` into a list property whose entries
 * have a `key` and a `value`. The pairs live in their own signal, which is filled from the record.
 * Each edit of the list replaces the pairs and then writes the complete ones back to the record,
 * so both sides change together. A generated schema makes the list behave like other lists and
 * picks the schema of a value by its name.
 */
import { linkedSignal, untracked } from '@angular/core';
import { isRecord } from '#kit/values/is-record';
import type { JsonSchema } from '../schema/json-schema.ts';
import { matchesAny } from '../schema/settled.ts';
import type { CreateProperty, DynamicPropertyInternal } from './property.ts';

interface Pair {
  readonly key?: string;
  readonly value?: unknown;
}

/** Creates a list of names and values, in which the user edits the members from `patternProperties`. */
export function patternMembers(record: DynamicPropertyInternal, createMember: CreateProperty): DynamicPropertyInternal {
  /** Kept apart from the record, which can't hold a member while the user has not typed its name yet. */
  const pairs = linkedSignal<string, readonly Pair[]>({
    source: () => Object.keys(record.schema().patternProperties ?? {}).join('\n'),
    // Untracked, so only a change of the patterns rebuilds the pairs. If edits of the record did
    // it too, a pair without a name would vanish.
    computation: () => untracked(() => pairsOf(record.schema(), record.value())),
  });
  const setPairs = (changed: readonly Pair[]) => {
    const value = record.value();
    // Must be read before `pairs.set`. When `x-a` is renamed to `x-b`, the old name keeps `x-a`
    // out of `others`, or the record would hold both.
    const oldKeys = new Set(pairs().map(({ key }) => key));
    const others = Object.entries(isRecord(value) ? value : {}).filter(([key]) => !oldKeys.has(key));
    const named = changed.flatMap(({ key, value }): [string, unknown][] =>
      key && value !== undefined ? [[key, value]] : [],
    );
    pairs.set(changed);
    record.setValue(Object.fromEntries([...others, ...named]));
  };
  return createMember({
    key: () => '_patternProperties_',
    binding: { value: pairs, set: (changed) => untracked(() => setPairs((changed as readonly Pair[]) ?? [])) },
    schema: () => listSchema(record.schema()),
  });
}

/**
 * Names that `properties` declares are skipped even when they match a pattern.
 */
function pairsOf({ patternProperties = {}, properties = {} }: JsonSchema, value: unknown): Pair[] {
  const members = Object.entries(isRecord(value) ? value : {});
  return members.flatMap(([key, value]) =>
    !Object.hasOwn(properties, key) && matchesAny(patternProperties, key) ? [{ key, value }] : [],
  );
}

function listSchema(schema: JsonSchema): JsonSchema {
  const patterns = Object.entries(schema.patternProperties ?? {});
  const items: JsonSchema = {
    type: 'object',
    required: ['key'],
    properties: { key: { type: 'string', anyOf: patterns.map(([pattern]) => ({ pattern })) } },
    // the schema of a value depends on its name
    allOf: patterns.map(([pattern, value]) => ({
      if: { required: ['key'], properties: { key: { type: 'string', pattern } } },
      then: { properties: { value } },
    })),
  };
  return { title: $localize`Custom fields`, ...schema['x-patternPropertiesSchema'], type: 'array', items };
}
