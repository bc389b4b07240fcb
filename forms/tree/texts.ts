/*
 * Chooses the texts that users see for a property: localized ones first, then those of the schema,
 * then ones made from the key or the value. `titleOf` and `valueText` both get the localized part
 * from `schemaTexts`.
 */
import { camelToSentenceCase } from '#kit/text/key-titles';
import { matchSupportedLocaleId } from '#kit/text/match-locale';
import type { JsonSchema, UILocalizeInformation } from '../schema/json-schema.ts';
import type { Key } from './value-binding.ts';

/** Returns the texts of a schema in the language of the form. */
export function schemaTexts({ _ext_ }: JsonSchema, localeId: string | null): UILocalizeInformation {
  const texts = _ext_?.localize ?? {};
  const language = localeId && matchSupportedLocaleId([localeId], Object.keys(texts));
  // Without a matching language the texts under `def` apply.
  return texts[language || 'def'] ?? {};
}

export function titleOf(schema: JsonSchema, key: Key | undefined, localeId: string | null): string {
  const title = schemaTexts(schema, localeId).title ?? schema.title;
  // An empty title counts as a title, so only a missing one falls through to the key.
  if (title !== undefined) return title;
  if (typeof key === 'number') return $localize`Item ${key + 1}:number:`;
  return camelToSentenceCase(key) || (schema.type === 'array' ? $localize`Items` : $localize`Value`);
}

/** Returns a single value as users read it. */
export function valueText(schema: JsonSchema, value: unknown, localeId: string | null): string {
  if (value === undefined || value === null) return '';
  const texts = schemaTexts(schema, localeId);
  // Localized names match by position: for `['a', 'b']` the value `'b'` takes `texts.enum[1]`.
  const index = schema.enum?.indexOf(value) ?? -1;
  if (index >= 0) return texts.enum?.[index] ?? String(value);
  if (typeof value === 'boolean' && texts.boolean) return value ? texts.boolean.true : texts.boolean.false;
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
