import { isLossProfile, resolveCdmPath, type CDM } from '#cdm';
import { isRecord } from '#kit/values/is-record';
import { mergeWavelengths } from './merge-wavelengths.ts';
import type { ConfigSection } from './sections/config-sections.ts';
import { type ConfigRecord, ownMember } from './sections/fields.ts';
import { type ConfigProperties, propertiesOf, type TestConfigSchemaFile } from './sections/schema-file.ts';
import { testSections } from './sections/test-sections.ts';

/** The name of a result's schema file. */
export const schemaName = ({ tests: [{ type, label }] }: CDM): string => (isLossProfile(label) ? 'lossProfile' : type);

/** Returns the settings of a result in sections. */
export function resultSections(cdm: CDM, file: TestConfigSchemaFile | undefined): readonly ConfigSection[] {
  const [{ configuration, results }] = cdm.tests;
  const merged = mergeWavelengths(cdm, isRecord(configuration) ? configuration : {});
  const properties = propertiesOf(file?.schema?.properties.configuration);
  return testSections(file ?? {}, withSourceValues(merged, properties, cdm), results);
}

/**
 * Returns the configuration with the values that its schema takes from elsewhere in the document. Records without such
 * values are not copied.
 */
function withSourceValues(configuration: ConfigRecord, properties: ConfigProperties, cdm: CDM): ConfigRecord {
  const changes = Object.entries(properties).flatMap(([key, property]): [string, unknown][] => {
    const path = property['x-sourcePath'];
    if (path) return [[key, resolveCdmPath(cdm, path)]];
    const members = propertiesOf(property);
    const value = ownMember(configuration, key);
    const hasSource = Object.values(members).some((member) => member['x-sourcePath']);
    if (!isRecord(value) && !(hasSource && value === undefined)) return [];
    const complete = withSourceValues(value ?? {}, members, cdm);
    return complete === value ? [] : [[key, complete]];
  });
  return changes.length ? { ...configuration, ...Object.fromEntries(changes) } : configuration;
}
