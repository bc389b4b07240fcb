import { isRecord } from '#kit/values/is-record';
import { configValue, type ConfigValue, titleOf } from './config-value.ts';
import { ownMember } from './fields.ts';
import { inside, type Place } from './place.ts';
import type { ConfigProperties } from './schema-file.ts';

/** Entries of a list side by side. */
export interface ConfigTable {
  /** Names what the heads show. */
  readonly label: string;
  readonly heads: readonly ConfigValue[];
  readonly rows: readonly { readonly label: string; readonly values: readonly ConfigValue[] }[];
}

/** A column for each entry, headed by its member `columnBy`, and a row for each other member that the schema knows. */
export function tableOf(
  list: readonly unknown[],
  properties: ConfigProperties,
  columnBy: string,
  around: Place,
): ConfigTable | undefined {
  const lineOf = (key: string) => {
    const property = properties[key] ?? {};
    const { label, units } = titleOf(key, property);
    const values = list.map((entry, index) => {
      const value = isRecord(entry) ? ownMember(entry, key) : undefined;
      return configValue(value, property, inside(inside(around, index), key), units);
    });
    return { label, values };
  };
  const rows = Object.keys(properties).filter((key) => key !== columnBy && !properties[key]?.['x-exclude']);
  const { label, values: heads } = lineOf(columnBy);
  return list.length && rows.length ? { label, heads, rows: rows.map(lineOf) } : undefined;
}
