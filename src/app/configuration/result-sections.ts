import { isLossProfile, type CDM } from '#cdm';
import { isRecord } from '#kit/values/is-record';
import { mergeWavelengths } from './merge-wavelengths.ts';
import type { ConfigSection } from './sections/config-sections.ts';
import { propertiesOf, type TestConfigSchemaFile } from './sections/schema-file.ts';
import { testSections } from './sections/test-sections.ts';
import { withSourceValues } from './source-values.ts';

/** The name of a result's schema file. */
export const schemaName = ({ tests: [{ type, label }] }: CDM): string => (isLossProfile(label) ? 'lossProfile' : type);

/** How a result was set up, as cards. */
export function resultSections(cdm: CDM, file: TestConfigSchemaFile | undefined): readonly ConfigSection[] {
  const [{ configuration, results }] = cdm.tests;
  const merged = mergeWavelengths(cdm, isRecord(configuration) ? configuration : {});
  const properties = propertiesOf(file?.schema?.properties.configuration);
  return testSections(file ?? {}, withSourceValues(merged, properties, cdm), results);
}
