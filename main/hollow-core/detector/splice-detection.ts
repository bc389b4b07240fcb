import type { TraceColumns } from '#cdm';
import { causalMovingAverage } from '../signal/filters.ts';
import { runningMedian } from '../signal/running-median.ts';
import type { EventInternal } from './event-internal.ts';
import { DetectionProfile, detectorParams, getProfileParameters, type HcfDetectorParams } from './profiles.ts';

/** Where the hollow core of a loss profile begins and ends: first, last and main sample of both adaptors. */
export interface HcfBoundaryIndices {
  readonly startIdx: number;
  readonly startEndIdx: number;
  readonly startPosIdx?: number;
  readonly endIdx: number;
  readonly endEndIdx: number;
  readonly endPosIdx?: number;
}

/** One measured trace. */
export interface OTDRTestInput {
  readonly trace: TraceColumns;
  readonly pulseWidth: number; // ns
  /** Seconds that light takes to and fro between two samples. */
  readonly timeSpacingUnit: number;
  readonly indexOfRefraction: number;
  readonly noiseFloor98Db: number;
  /** Added to the levels of reflection peaks. */
  readonly traceDbOffset?: number;
  /** How far each sample of a loss profile stands above the noise of both directions, dB. */
  readonly snrProfile?: Float64Array;
  readonly hcfBoundaryIndices?: HcfBoundaryIndices;
  /** The trace from A to B of a loss profile, which tells where its events lie. */
  readonly directionA?: Float64Array;
  readonly launchCableUsed?: boolean;
}

/** The trace as one pass sees it: smoothed over its own window, with samples of its own. */
export interface DetectionPass {
  readonly filteredSamples: Float64Array;
  readonly filteredNoiseLevelDb: number;
  /** How far the level falls over `diffLengthSamples`. */
  readonly diffSamples: Float64Array;
  readonly deltaT: number; // s
  readonly pulseWidth: number; // s
  /** Seconds from the first sample of the trace to that of the pass. */
  readonly firstSampleTof: number;
  readonly filterLengthSamples: number;
  readonly diffLengthSamples: number;
  /** Between these two the differential is that of plain fibre. */
  upperLimit: Float64Array;
  lowerLimit: Float64Array;
  diffFiberAtt: number;
  /** 1 where the tail of a strong reflection hides the fibre. */
  tailingMask: Uint8Array;
  eventCandidates: EventInternal[];
}

/** What the steps of one detection share. Levels are in dB, 5 for a decade of light. */
export interface SpliceDetection {
  readonly otdrTest: OTDRTestInput;
  readonly profile: DetectionProfile;
  readonly params: HcfDetectorParams;
  readonly spliceThDb: number;
  readonly dbTrace: Float64Array;
  readonly linearTrace: Float64Array;
  /** The backscatter without its peaks. */
  readonly rbsProfile: Float64Array;
  readonly deltaT: number; // s
  readonly pulseWidth: number; // s
  readonly detectionPasses: DetectionPass[];
  detectedEvents: EventInternal[];
}

const LIGHT_M_PER_S = 299792458;

/** Metres of fibre for a second that light takes to and fro. */
export const metresPerRoundTripSecond = (indexOfRefraction: number) => LIGHT_M_PER_S / (2 * indexOfRefraction);

export function initializeSpliceDetection(
  otdrTest: OTDRTestInput,
  params: Partial<HcfDetectorParams>,
  profile: DetectionProfile,
): SpliceDetection {
  const all = detectorParams(profile, params);
  const dbTrace = otdrTest.trace.y;
  const deltaT = otdrTest.timeSpacingUnit;
  const pulseWidth = otdrTest.pulseWidth * 1e-9;
  const preFilter = Math.round((all.preFilterPw * pulseWidth) / deltaT);
  const smoothed = preFilter > 1 ? causalMovingAverage(dbTrace.slice(), preFilter) : undefined;
  return {
    otdrTest,
    profile,
    params: all,
    spliceThDb: getProfileParameters(profile).splice_th_db,
    dbTrace,
    linearTrace: dbTrace.map((db) => 10 ** (db / 5)),
    rbsProfile: runningMedian(smoothed ?? dbTrace, Math.round((8 * pulseWidth) / deltaT)),
    deltaT,
    pulseWidth,
    detectionPasses: [],
    detectedEvents: [],
  };
}
