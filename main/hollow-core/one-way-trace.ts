import { type CDM, isLossProfile, type MeasuredResult, type OtdrTest, parsePulseToNs, rehydrateCdmFor1_8 } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { samplesOf } from '#readings/trace/read-traces';
import { metresPerRoundTripSecond } from './detector/splice-detection.ts';

/** One direction, as the analysis sees it. */
export interface OneWayTrace {
  /** Holds this one measured result. */
  readonly test: OtdrTest;
  readonly measured: MeasuredResult;
  readonly db: Float64Array;
  readonly pulseNs: number;
  /** Seconds that light takes to and fro between two samples. */
  readonly deltaT: number;
  readonly indexOfRefraction: number;
  readonly noiseFloorDb: number;
  /** Where its first sample lies, from what the document takes for the start of the fibre. */
  readonly startKm: number;
}

/** What the detector takes for the noise floor of a trace too short to tell. */
const DEFAULT_NOISE_FLOOR_DB = -30;

export const pulseSamples = ({ pulseNs, deltaT }: OneWayTrace) => (pulseNs * 1e-9) / deltaT;
export const sampleKm = ({ deltaT, indexOfRefraction }: OneWayTrace) =>
  (deltaT * metresPerRoundTripSecond(indexOfRefraction)) / 1000;

/** The traces of a document, one for each wavelength and direction; loss profiles are none. */
export function readOneWayTraces(cdm: CDM): OneWayTrace[] {
  return rehydrateCdmFor1_8(cdm)
    .tests.flatMap((test) => (test.type === 'OTDR' && !isLossProfile(test.label) ? oneTestPerResult(test) : []))
    .flatMap((test) => readOneWayTrace(test) ?? []);
}

function oneTestPerResult(test: OtdrTest): OtdrTest[] {
  const { otdrSettings: settings } = test.configuration ?? {};
  const { distanceUnits, measuredResults = [], rawResults } = test.results.data.otdrResults ?? {};
  return measuredResults.map((measured) => {
    const own = <Entry extends { wavelengthNm?: number }>(entries: readonly Entry[] | undefined) =>
      entries?.filter((entry, _, all) => entry === (all.find(isSame) ?? all[0]));
    const isSame = ({ wavelengthNm }: { wavelengthNm?: number }) => wavelengthNm === measured.wavelengthNm;
    const otdrResults = { distanceUnits, measuredResults: [measured], rawResults: own(rawResults) };
    return {
      ...test,
      configuration: { otdrSettings: { ...settings, setup: own(settings?.setup) } },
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

/** The level below which 98 % of the noise behind the fibre lies. */
export function estimateNoiseFloor98(levels: Float64Array): number | undefined {
  if (levels.length < 200) return undefined;
  const tail = Math.min(1000, Math.floor(levels.length / 4));
  return levels.slice(-tail).sort()[Math.floor(0.98 * tail)];
}
