import type { CDM, CombinedTest } from '#cdm';
import { rehydrateCdmFor1_8 } from '#cdm';
import { otdrDocument, type OtdrOptions } from './otdr-document.ts';
import { wholeResults } from './whole-result.ts';

/** Returns a result that combines an OTDR test in both directions with a loss test from both ends. */
export function combinedDocument(options: Partial<OtdrOptions> = {}): CDM<CombinedTest> {
  const { tests, ...envelope } = rehydrateCdmFor1_8(otdrDocument({ directions: ['A->B', 'B->A'], ...options }));
  const [{ configuration, results, description, testLocations }] = tests;
  const measuredResults = tests.flatMap(wholeResults);
  const settings = configuration?.otdrSettings;
  const setup = tests
    // The setup is the same in both directions.
    .filter((test) => test.configuration?.otdrSettings?.fiber?.testDirection === 'A>B')
    .flatMap((test) => test.configuration?.otdrSettings?.setup ?? []);
  const status = tests.some((test) => test.results.status === 'fail') ? 'fail' : 'pass';
  const wavelengths = [...new Set(measuredResults.map(({ wavelengthNm }) => wavelengthNm))];

  return {
    ...envelope,
    tests: [
      {
        type: 'ravlin',
        label: 'OTDR + IL/ORL',
        schemaVersion: '2.1.0',
        description: description?.replace(/_\d+\.sor$/, '.rvln'),
        testLocations,
        results: {
          status,
          testTime: results.testTime,
          data: {
            ravlSeqTests: {
              OTDR: {
                configuration: { otdrSettings: { ...settings, setup } },
                results: { ...results, status, data: { otdrResults: { distanceUnits: 'km', measuredResults } } },
              },
              bidirIlOrl: {
                configuration: { fiber: settings?.fiber },
                results: {
                  status: 'pass',
                  data: {
                    fiberLengthM: measuredResults[0]?.fiberLengthM,
                    measuredResults: wavelengths.map((wavelengthNm = 0) => ({
                      wavelengthNm,
                      wavelengthTestStatus: 'pass',
                      linkLossAtoBdB: 4.72 - wavelengthNm / 1000,
                      linkLossBtoAdB: 4.68 - wavelengthNm / 1000,
                      averageLossdB: 4.7 - wavelengthNm / 1000,
                      linkOrlAdB: 45.2,
                      linkOrlBdB: 43.8,
                    })),
                  },
                },
              },
            },
          },
        },
      },
    ],
  };
}
