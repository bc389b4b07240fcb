import type { TraceColumns } from '#cdm';
import { causalMovingAverage } from '../signal/filters.ts';
import { runningMedian } from '../signal/running-median.ts';
import type { EventInternal } from './event-internal.ts';
import { DetectionProfile, detectorParams, getProfileParameters, type HcfDetectorParams } from './profiles.ts';

/** The two adapters of a loss profile: first sample, last sample and position of each. */
export interface HcfBoundaryIndices {
  readonly startIdx: number;
  readonly startEndIdx: number;
  readonly startPosIdx?: number;
  readonly endIdx: number;
  readonly endEndIdx: number;
  readonly endPosIdx?: number;
}

/** A trace to detect events on. */
export interface OTDRTestInput {
  readonly trace: TraceColumns;
  readonly pulseWidth: number; // ns
  /** The time between two samples, in seconds. In this time, light crosses the distance between them there and back. */
  readonly timeSpacingUnit: number;
  readonly indexOfRefraction: number;
  readonly noiseFloor98Db: number;
  /** Added to the levels of reflection peaks. */
  readonly traceDbOffset?: number;
  /** How far each sample of a loss profile is above the noise of both directions, dB. */
  readonly snrProfile?: Float64Array;
  readonly hcfBoundaryIndices?: HcfBoundaryIndices;
  /** For a loss profile: the trace from A to B, which shows where events begin. */
  readonly directionA?: Float64Array;
  readonly launchCableUsed?: boolean;
}

/** The trace as one pass uses it: smoothed, and often with fewer samples. */
export interface DetectionPass {
  readonly filteredSamples: Float64Array;
  readonly filteredNoiseLevelDb: number;
  /** The differential: how far the level falls over `diffLengthSamples`, in dB. */
  readonly diffSamples: Float64Array;
  readonly deltaT: number; // s
  readonly pulseWidth: number; // s
  /** Seconds from the first sample of the trace to that of the pass. */
  readonly firstSampleTof: number;
  readonly filterLengthSamples: number;
  readonly diffLengthSamples: number;
  /** The limits between which the differential is that of plain fibre. */
  upperLimit: Float64Array;
  lowerLimit: Float64Array;
  diffFiberAtt: number;
  /** 1 where the tail of a strong reflection hides the fibre. */
  tailingMask: Uint8Array;
  eventCandidates: EventInternal[];
}

/**
 * The data that the steps of a detection share. A level that is 5 dB higher means ten times the light, since the light
 * travels there and back.
 */
export interface SpliceDetection {
  readonly otdrTest: OTDRTestInput;
  readonly profile: DetectionProfile;
  readonly params: HcfDetectorParams;
  readonly spliceThDb: number;
  readonly dbTrace: Float64Array;
  readonly linearTrace: Float64Array;
  /** The levels without the peaks of reflections. */
  readonly rbsProfile: Float64Array;
  readonly deltaT: number; // s
  readonly pulseWidth: number; // s
  readonly detectionPasses: DetectionPass[];
  detectedEvents: EventInternal[];
}

const LIGHT_M_PER_S = 299792458;

/** Returns the length of a fibre that light crosses there and back in one second. */
export const metresPerRoundTripSecond = (indexOfRefraction: number) => LIGHT_M_PER_S / (2 * indexOfRefraction);

export function initializeSpliceDetection(
  otdrTest: OTDRTestInput,
  params: Partial<HcfDetectorParams>,
  profile: DetectionProfile,
): SpliceDetection {
  const allParams = detectorParams(profile, params);
  const dbTrace = otdrTest.trace.y;
  const deltaT = otdrTest.timeSpacingUnit;
  const pulseWidth = otdrTest.pulseWidth * 1e-9;
  const preFilter = Math.round((allParams.preFilterPw * pulseWidth) / deltaT);
  const smoothed = preFilter > 1 ? causalMovingAverage(dbTrace.slice(), preFilter) : undefined;
  return {
    otdrTest,
    profile,
    params: allParams,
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
