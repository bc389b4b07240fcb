import { type CDM, isLossProfile, type MeasuredResult, type OtdrTest, parsePulseToNs, rehydrateCdmFor1_8 } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { samplesOf } from '#readings/trace/read-traces';
import { metresPerRoundTripSecond } from './detector/splice-detection.ts';

/** A trace measured from one end of a link, as the analysis uses it. */
export interface OneWayTrace {
  /** The test of the document, reduced to this one result. */
  readonly test: OtdrTest;
  readonly measured: MeasuredResult;
  readonly db: Float64Array;
  readonly pulseNs: number;
  /** The time between two samples, in seconds. In this time, light crosses the distance between them there and back. */
  readonly deltaT: number;
  readonly indexOfRefraction: number;
  readonly noiseFloorDb: number;
  /** The distance of the first sample from the start of the fibre. It is negative when there is a launch cable. */
  readonly startKm: number;
}

/** Used for traces that are too short to show their noise floor. */
const DEFAULT_NOISE_FLOOR_DB = -30;

export const pulseSamples = ({ pulseNs, deltaT }: OneWayTrace) => (pulseNs * 1e-9) / deltaT;
export const sampleKm = ({ deltaT, indexOfRefraction }: OneWayTrace) =>
  (deltaT * metresPerRoundTripSecond(indexOfRefraction)) / 1000;

/** Returns the traces of a document, one for each wavelength and direction. Loss profiles are left out. */
export function readOneWayTraces(cdm: CDM): OneWayTrace[] {
  return rehydrateCdmFor1_8(cdm)
    .tests.flatMap((test) => (test.type === 'OTDR' && !isLossProfile(test.label) ? oneTestPerResult(test) : []))
    .flatMap((test) => readOneWayTrace(test) ?? []);
}

function oneTestPerResult(test: OtdrTest): OtdrTest[] {
  const { otdrSettings: settings } = test.configuration ?? {};
  const { distanceUnits, measuredResults = [], rawResults } = test.results.data.otdrResults ?? {};
  return measuredResults.map((measured) => {
    const ofThisWavelength = <Entry extends { wavelengthNm?: number }>(entries: readonly Entry[] | undefined) =>
      entries?.filter((entry, _, all) => entry === (all.find(isSame) ?? all[0]));
    const isSame = ({ wavelengthNm }: { wavelengthNm?: number }) => wavelengthNm === measured.wavelengthNm;
    const otdrResults = { distanceUnits, measuredResults: [measured], rawResults: ofThisWavelength(rawResults) };
    return {
      ...test,
      configuration: { otdrSettings: { ...settings, setup: ofThisWavelength(settings?.setup) } },
      results: { ...test.results, data: { otdrResults } },
    };
  });
}

function readOneWayTrace(test: OtdrTest): OneWayTrace | undefined {
  const [measurement] = measurementsOf({ assetInfo: { assetType: 'OTDR' }, tests: [test] });
  const measured = measurement?.source.raw;
  const indexOfRefraction = Number(measurement?.source.indexOfRefraction);
  if (!measurement || !measured || !(indexOfRefraction > 0)) return undefined;
  const { km, db, noiseFloorDb } = samplesOf(measurement);
  const stepKm = (km.at(-1)! - km[0]!) / (km.length - 1);
  if (!(stepKm > 0)) return undefined;
  return {
    test,
    measured,
    db,
    indexOfRefraction,
    startKm: km[0]!,
    pulseNs: parsePulseToNs(measurement.pulseNs),
    deltaT: (stepKm * 1000) / metresPerRoundTripSecond(indexOfRefraction),
    noiseFloorDb: noiseFloorDb || (estimateNoiseFloor98(db) ?? DEFAULT_NOISE_FLOOR_DB),
  };
}

/** Returns the level below which 98 % of the noise behind the fibre lies. */
export function estimateNoiseFloor98(levels: Float64Array): number | undefined {
  if (levels.length < 200) return undefined;
  const tail = Math.min(1000, Math.floor(levels.length / 4));
  return levels.slice(-tail).sort()[Math.floor(0.98 * tail)];
}
