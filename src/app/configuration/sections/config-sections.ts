import { isRecord } from '#kit/values/is-record';
import { translate } from '../../state/language/translate.ts';
import { isMissing } from './config-value.ts';
import {
  type ConfigField,
  type ConfigRecord,
  entriesOf,
  fieldOf,
  fieldsOf,
  headingOf,
  type Member,
  membersOf,
} from './fields.ts';
import { type Place, placeInside, placeOf } from './place.ts';
import { type ConfigProperties, type ConfigProperty, propertiesOf } from './schema-file.ts';
import { type ConfigTable, tableOf } from './tables.ts';

/** Settings that belong together, with single values before tables. */
export interface ConfigSection {
  readonly title: string;
  readonly fields: readonly ConfigField[];
  readonly tables: readonly ConfigTable[];
}

/** Returns the sections with the single values, then the sections of each record and list. */
export function sectionsOf(members: readonly Member[], parent: Place): ConfigSection[] {
  const groups = new Map<string, ConfigField[]>();
  const sections: ConfigSection[] = [];
  for (const member of members) {
    const { value, property } = member;
    const place = placeOf(member, parent);
    if (property['x-exclude']) continue;
    if (Array.isArray(value)) sections.push(...listSections(member.key, value, property, place));
    else if (isRecord(value)) sections.push(...recordSections(member.key, value, property, place));
    else if (!isMissing(value) || (property['x-nullValue'] && !/object|array/.test(String(property.type)))) {
      const title = property['x-section'] ? translate(property['x-section']) : $localize`General`;
      groups.set(title, [...(groups.get(title) ?? []), fieldOf(member, place)]);
    }
  }
  return [...[...groups].map(([title, fields]) => ({ title, fields, tables: [] })), ...sections];
}

function recordSections(key: string, record: ConfigRecord, property: ConfigProperty, place: Place): ConfigSection[] {
  const members = membersOf(record, propertiesOf(property), property['x-excludeUnlisted']);
  if (property.unwrapToSections) return sectionsOf(members, place);
  const { tables = [], lines = [] } = Object.groupBy(members, (member) =>
    Array.isArray(member.value) && member.property['x-columnBy'] ? 'tables' : 'lines',
  );
  return sectionOf(
    headingOf(key, property),
    fieldsOf(lines, place),
    tables.map((member) => {
      const { items, 'x-columnBy': columnBy } = member.property;
      return tableOf(member.value as unknown[], propertiesOf(items), columnBy!, placeInside(place, member.key));
    }),
  );
}

function listSections(key: string, list: readonly unknown[], property: ConfigProperty, place: Place): ConfigSection[] {
  const heading = headingOf(key, property);
  const properties = propertiesOf(property.items);
  const { 'x-columnBy': columnBy, 'x-splitBy': splitBy } = property;
  if (columnBy) return columnSections(heading, list, properties, columnBy, place);
  if (!splitBy || list.length < 2) return sectionOf(heading, entriesOf(list, property, place));
  return list.flatMap((entry, index) => {
    if (!isRecord(entry)) return [];
    const members = membersOf(entry, properties);
    const name = members.find((member) => member.key === splitBy && member.value);
    const { text, units = '' } = name ? fieldOf(name, place) : { text: `[${index + 1}]` };
    return sectionOf(`${heading} ${text}${units}`, fieldsOf(members, placeInside(place, index)));
  });
}

/**
 * Returns a section whose table has a column for each entry. The schema can move some of the rows to a table in another
 * section. A single entry needs no table: its values are shown as lines.
 */
function columnSections(
  heading: string,
  list: readonly unknown[],
  properties: ConfigProperties,
  columnBy: string,
  place: Place,
): ConfigSection[] {
  const groups = Map.groupBy(Object.entries(properties), ([, property]) => property['x-tableSection']);
  return [...groups].flatMap(([title, group]) => {
    const rowProperties: ConfigProperties = Object.fromEntries(group);
    const name = title ? translate(title) : heading;
    if (list.length > 1) {
      const withHead = { [columnBy]: properties[columnBy] ?? {}, ...rowProperties };
      return sectionOf(name, [], [tableOf(list, withHead, columnBy, place)]);
    }
    const [entry] = list;
    return sectionOf(
      name,
      isRecord(entry) ? fieldsOf(membersOf(entry, rowProperties, true), placeInside(place, 0)) : [],
    );
  });
}

/** Returns a list with the section, or an empty list when the section would have no content. */
function sectionOf(
  title: string,
  fields: readonly ConfigField[],
  possibleTables: readonly (ConfigTable | undefined)[] = [],
): ConfigSection[] {
  const tables = possibleTables.filter((table) => table !== undefined);
  return fields.length || tables.length ? [{ title, fields, tables }] : [];
}
