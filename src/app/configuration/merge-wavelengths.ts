import type { CDM } from '#cdm';
import { isRecord, recordsOf } from '#kit/values/is-record';
import type { ConfigRecord } from './sections/fields.ts';

const recordAt = (record: ConfigRecord, key: string): ConfigRecord => (isRecord(record[key]) ? record[key] : {});

/**
 * When a result has a test for each wavelength, each test has only its own settings. Returns the configuration of the
 * first test with the settings for all wavelengths.
 */
export function mergeWavelengths({ tests }: CDM, configuration: ConfigRecord): ConfigRecord {
  if (tests.length < 2 || tests[0].type !== 'OTDR' || tests[0].label !== 'OTDR') return configuration;
  const settingsOfTests = tests
    .filter(({ label }) => label === 'OTDR')
    .map((test) => recordAt({ ...test.configuration }, 'otdrSettings'));
  const setup = firstOfEachWavelength(settingsOfTests.map((settings) => settings['setup']));
  const slopeThresholds = firstOfEachWavelength(
    settingsOfTests.map((settings) => recordAt(settings, 'alarmThresholds')['slopeThresholds']),
  );
  const first = recordAt(configuration, 'otdrSettings');
  const alarmThresholds = { ...recordAt(first, 'alarmThresholds'), slopeThresholds };
  return {
    ...configuration,
    otdrSettings: {
      ...first,
      ...(setup.length > 1 && { setup }),
      ...(slopeThresholds.length > 1 && { alarmThresholds }),
    },
  };
}

function firstOfEachWavelength(lists: readonly unknown[]): ConfigRecord[] {
  const byWavelength = Map.groupBy(lists.flatMap(recordsOf), ({ wavelengthNm }) => wavelengthNm);
  return [...byWavelength.values()].map(([entry]) => entry!);
}
