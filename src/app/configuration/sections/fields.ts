import { isRecord } from '#kit/values/is-record';
import { configValue, type ConfigValue, isMissing, titleOf } from './config-value.ts';
import { type Place, placeInside, placeOf } from './place.ts';
import { type ConfigProperties, type ConfigProperty, propertiesOf } from './schema-file.ts';

/** One line of a section. */
export interface ConfigField extends ConfigValue {
  readonly label: string;
}

export type ConfigRecord = Readonly<Record<string, unknown>>;

/** Ignores inherited members: a document can have any key, such as "constructor". */
export const ownMember = <Value>(record: Readonly<Record<string, Value>>, key: string): Value | undefined =>
  Object.hasOwn(record, key) ? record[key] : undefined;

export interface Member {
  readonly key: string;
  readonly value: unknown;
  readonly property: ConfigProperty;
}
/** Returns the members in the order of the schema. Unless `onlyKnown` is set, members that it doesn't have follow. */
export function membersOf(record: ConfigRecord, properties: ConfigProperties, onlyKnown = false): Member[] {
  const keys = new Set([...Object.keys(properties), ...(onlyKnown ? [] : Object.keys(record))]);
  return [...keys].map((key) => ({
    key,
    value: ownMember(record, key),
    property: ownMember(properties, key) ?? {},
  }));
}

export function fieldOf({ key, value, property }: Member, place: Place): ConfigField {
  const { label, units } = titleOf(key, property);
  return { label, ...configValue(value, property, place, units) };
}

/** Returns all values of the members as lines. Labels of values inside a record or list begin with its name. */
export function fieldsOf(members: readonly Member[], parent: Place): ConfigField[] {
  const present = members.filter(({ value, property }) => !isMissing(value) && !property['x-exclude']);
  const missing = members.filter(({ value, property }) => isMissing(value) && property['x-nullValue']);
  return [
    ...present.flatMap((member) => {
      const { key, value, property } = member;
      const place = placeOf(member, parent);
      if (Array.isArray(value)) return entriesOf(value, property, place, key);
      if (!isRecord(value)) return [fieldOf(member, place)];
      return prefixed(headingOf(key, property), fieldsOf(membersOf(value, propertiesOf(property)), place));
    }),
    ...missing.map((member) => fieldOf(member, placeOf(member, parent))),
  ];
}

/** Returns the entries of a list as lines, numbered if there are several. With `key`, labels have the list's name. */
export function entriesOf(list: readonly unknown[], property: ConfigProperty, parent: Place, key?: string) {
  const { items = {} } = property;
  const properties = propertiesOf(items);
  const title = key === undefined ? undefined : titleOf(key, property);
  const heading = key === undefined || property['x-dropParentPrefix'] ? undefined : headingOf(key, property);
  return list.flatMap((entry, index): ConfigField[] => {
    const place = placeInside(parent, index);
    const numbered = (label: string) => (list.length > 1 ? `${label} [${index + 1}]` : label);
    if (!isRecord(entry)) {
      const { type, enum: choices, 'x-readOnly': isReadOnly } = items; // plain values are shown as stored
      const value = configValue(entry, { type, enum: choices, 'x-readOnly': isReadOnly }, place, title?.units);
      return [{ label: title ? numbered(title.label) : String(index + 1), ...value }];
    }
    const fields = fieldsOf(membersOf(entry, properties), place).map((field) => ({
      ...field,
      label: numbered(field.label),
    }));
    return heading ? prefixed(heading, fields) : fields;
  });
}

const prefixed = (heading: string, fields: readonly ConfigField[]): ConfigField[] =>
  fields.map((field) => ({ ...field, label: `${heading} — ${field.label}` }));

/** Returns the title of a setting, followed by its unit. Dates have the unit "dateTime", which isn't shown. */
export function headingOf(key: string, property: ConfigProperty): string {
  const { label, units } = titleOf(key, property);
  return units && units !== 'dateTime' ? `${label} (${units})` : label;
}
