import { type CDM, OtdrMeasurement } from '#cdm';
import type { HollowCoreReading } from '#bridge/db';
import { type Preparation, prepareResult } from '../projects/import/prepare-result.ts';
import { findAdaptors } from './find-adaptors.ts';
import { type MergeFailure, mergeHollowCore } from './merge-hollow-core.ts';
import { readOneWays, sampleKm } from './one-way.ts';

/** What runs beside the host's event loop; documents come and go as the bytes that are stored. */
export const hollowCoreTasks = { mergeHollowCorePair, measureHollowCore };

const read = (json: Uint8Array): CDM => JSON.parse(new TextDecoder().decode(json));

function mergeHollowCorePair(
  one: Uint8Array,
  other: Uint8Array,
  testTime: string,
): { prepared: Preparation } | MergeFailure {
  const merged = mergeHollowCore(read(one), read(other), testTime);
  if ('problem' in merged) return merged;
  return { prepared: prepareResult({ name: `${merged.tests[0].description}.json`, content: merged }) };
}

/** How long the hollow core of a result's first trace is, and what tells which other result belongs to it. */
function measureHollowCore(json: Uint8Array): HollowCoreReading {
  const [trace] = readOneWays(read(json));
  if (!trace) return { lengthM: 0 };
  const settings = trace.test.configuration?.otdrSettings;
  const { wavelengthNm, resolution, resolutionM } = new OtdrMeasurement(settings, trace.measured);
  const adaptors = findAdaptors(trace);
  return {
    lengthM: adaptors ? (adaptors.last.start - adaptors.first.start) * sampleKm(trace) * 1000 : 0,
    wavelengthNm,
    pulseNs: trace.pulseNs,
    resolutionM: resolution === undefined ? undefined : resolutionM,
    direction: settings?.fiber?.testDirection,
  };
}
