/*
 * Converts a current OTDR result into the shape of schema 1.5.0 or 1.7.0. The document is expanded
 * first so that whole traces are at hand, then each test has its measured results mapped to the
 * older fields. Only 1.5.0 also gets a different configuration.
 */
import type { CDM, MeasuredResult, OtdrTest } from '#cdm';
import { rehydrateCdmFor1_8 } from '#cdm';
import { otdrDocument, type OtdrOptions } from './otdr-document.ts';
import { wholeResults } from './whole-result.ts';

/** Returns a result as earlier versions stored it: with whole traces, in 1.5.0 also with other names and units. */
export function olderOtdrDocument(schemaVersion: '1.5.0' | '1.7.0', options: Partial<OtdrOptions> = {}): CDM<OtdrTest> {
  const document = rehydrateCdmFor1_8(otdrDocument(options));
  const older = (test: OtdrTest): OtdrTest => {
    // Replacing `data` below drops the packed samples, while the status and test time are kept.
    const measuredResults = wholeResults(test).map(schemaVersion === '1.5.0' ? result15 : result17);
    return {
      ...test,
      schemaVersion,
      configuration: schemaVersion === '1.5.0' ? configuration15(test) : test.configuration,
      results: { ...test.results, data: { otdrResults: { distanceUnits: 'km', measuredResults } } },
    };
  };
  const [first, ...others] = document.tests;
  return { ...document, tests: [older(first), ...others.map(older)] };
}

/**
 * Takes the settings from the first setup entry and turns texts with units into bare numbers:
 * `parseFloat` reads '100ns' as 100. The launch cable changes from metres to kilometres, so 500
 * becomes 0.5.
 */
function configuration15({ configuration }: OtdrTest): OtdrTest['configuration'] {
  const { setup, launchCable, fiber } = configuration?.otdrSettings ?? {};
  const { number, testDirection, ...names } = fiber ?? {};
  return {
    otdrSettings: {
      pulseWidth: parseFloat(String(setup?.[0]?.pulse)),
      range: parseFloat(String(setup?.[0]?.range)),
      resolution: parseFloat(String(setup?.[0]?.resolution)),
      averageTime: setup?.[0]?.averagingTimeSec,
      backscatterCoef: setup?.[0]?.scatterCoef,
      indexOfRefraction: setup?.[0]?.refrIndex,
      launchCableLength: (launchCable?.startDistance ?? 0) / 1000,
      receiveCableLength: 0,
      fiber: { ...names, fiberNo: number, testDirection: testDirection === 'B>A' ? 'A<-B' : 'A->B' },
    },
  };
}

/**
 * Names pulled out here are left out of the rest, so `events` and `lzViewData` disappear. A length
 * of 12400 m becomes 12.4 km.
 */
const result15 = ({
  wavelengthNm,
  fiberLengthM = 0,
  lzViewData,
  events,
  ...result
}: MeasuredResult): MeasuredResult => ({
  ...result,
  wavelength: wavelengthNm,
  fiberLength: fiberLengthM / 1000,
});

/**
 * Keeps the events, unlike `result15`, but moves the noise floor and the sample spacing into
 * `rawResults`.
 */
const result17 = ({ noiseFloor98_dB, timeSpacingUnit, lzViewData, ...result }: MeasuredResult): MeasuredResult => ({
  ...result,
  rawResults: { noiseFloor98_dB, timeSpacingUnit },
});
