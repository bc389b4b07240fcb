import { isRecord } from '#kit/values/is-record';
import { configValue, type ConfigValue, titleOf } from './config-value.ts';
import { ownMember } from './fields.ts';
import { type Place, placeInside } from './place.ts';
import type { ConfigProperties } from './schema-file.ts';

/** A table with a column for each entry of a list. */
export interface ConfigTable {
  /** The name of the values at the heads of the columns, such as "Wavelength". */
  readonly label: string;
  readonly heads: readonly ConfigValue[];
  readonly rows: readonly { readonly label: string; readonly values: readonly ConfigValue[] }[];
}

/** Returns a table with a column for each entry, headed by its member `columnBy`, and a row for each other property. */
export function tableOf(
  list: readonly unknown[],
  properties: ConfigProperties,
  columnBy: string,
  parent: Place,
): ConfigTable | undefined {
  function rowOf(key: string) {
    const property = properties[key] ?? {};
    const { label, units } = titleOf(key, property);
    const values = list.map((entry, index) => {
      const value = isRecord(entry) ? ownMember(entry, key) : undefined;
      return configValue(value, property, placeInside(placeInside(parent, index), key), units);
    });
    return { label, values };
  }
  const rowKeys = Object.keys(properties).filter((key) => key !== columnBy && !properties[key]?.['x-exclude']);
  const { label, values: heads } = rowOf(columnBy);
  return list.length && rowKeys.length ? { label, heads, rows: rowKeys.map(rowOf) } : undefined;
}
