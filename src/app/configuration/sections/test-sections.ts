import { resolveCdmPath } from '#cdm';
import { translate } from '../../state/language/translate.ts';
import { type ConfigSection, sectionsOf } from './config-sections.ts';
import { configValue } from './config-value.ts';
import { type ConfigRecord, membersOf } from './fields.ts';
import type { Place } from './place.ts';
import { propertiesOf, type ReferenceSection, type TestConfigSchemaFile } from './schema-file.ts';
import { readTitle } from './titles.ts';

const CONFIGURATION_PATH = 'tests[0].configuration';
const readOnlyPlace: Place = { path: '', editablePaths: [] };

interface ShownResults {
  readonly data?: unknown;
  readonly comment?: unknown;
}

/** Returns the settings of a test in sections. Without a schema all of them are shown, named by their keys. */
export function testSections(file: TestConfigSchemaFile, configuration: ConfigRecord, results: ShownResults) {
  const editablePaths = (file.editPaths ?? []).map((path) => `${CONFIGURATION_PATH}.${path}`);
  const members = membersOf(configuration, propertiesOf(file.schema?.properties.configuration));
  const sections = [
    ...sectionsOf(members, { path: CONFIGURATION_PATH, editablePaths }),
    ...referenceSection(file['x-referenceSection'], results.data),
  ];
  return [...arrangeSections(sections, file), ...commentSection(results.comment)];
}

function referenceSection(reference: ReferenceSection | undefined, data: unknown): ConfigSection[] {
  if (!Array.isArray(reference?.fields)) return [];
  const fields = reference.fields.map(({ path, title, 'x-nullValue': missing }) => {
    const { label, units } = readTitle(title);
    const value = resolveCdmPath(data, path) || undefined; // 0 means that there is no reference
    return { label: translate(label), ...configValue(value, { 'x-nullValue': missing }, readOnlyPlace, units) };
  });
  const title = reference.title ? translate(reference.title) : $localize`Reference Information`;
  return [{ title, fields, tables: [] }];
}

const commentSection = (comment: unknown): ConfigSection[] =>
  typeof comment === 'string' && comment.trim()
    ? [{ title: $localize`Comment`, fields: [{ label: '', text: comment }], tables: [] }]
    : [];

function arrangeSections(sections: readonly ConfigSection[], file: TestConfigSchemaFile): readonly ConfigSection[] {
  const order = (file['x-sectionOrder'] ?? []).map(translate);
  const excluded = (file['x-excludeSections'] ?? []).map(translate);
  const first = order.flatMap((title) => sections.find((section) => section.title === title) ?? []);
  return [...first, ...sections.filter(({ title }) => !order.includes(title))].filter(
    ({ title }) => !excluded.includes(title),
  );
}
