import { type CDM, resolveCdmPath } from '#cdm';
import { isRecord } from '#kit/values/is-record';
import { type ConfigRecord, ownMember } from './sections/fields.ts';
import { type ConfigProperties, propertiesOf } from './sections/schema-file.ts';

/**
 * The configuration with the values that its schema takes from elsewhere in the document. Levels without any stay the
 * same objects.
 */
export function withSourceValues(configuration: ConfigRecord, properties: ConfigProperties, cdm: CDM): ConfigRecord {
  const changes = Object.entries(properties).flatMap(([key, property]): [string, unknown][] => {
    const path = property['x-sourcePath'];
    if (path) return [[key, resolveCdmPath(cdm, path)]];
    const own = propertiesOf(property);
    const value = ownMember(configuration, key);
    const hasSource = Object.values(own).some((member) => member['x-sourcePath']);
    if (!isRecord(value) && !(hasSource && value === undefined)) return [];
    const complete = withSourceValues(value ?? {}, own, cdm);
    return complete === value ? [] : [[key, complete]];
  });
  return changes.length ? { ...configuration, ...Object.fromEntries(changes) } : configuration;
}
