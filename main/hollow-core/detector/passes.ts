/*
 * Runs the detection at growing filter lengths and collects one pass for each length that
 * succeeds. The window range comes from the profile, the pulse width and the sample spacing. For
 * each window, the trace is cut at the end of its signal, averaged as light, turned back into dB
 * and differenced. The limits and the tail mask are then filled in on that same pass before
 * candidates are taken from it, so the order of these steps matters.
 */
import { diffTrace, filterGroupMeans, findEndOfSignalIdxBack, groupSizeFor } from '../signal/dsp-tools.ts';
import { cleanEventCandidates } from './clean-candidates.ts';
import { extractEventCandidates } from './candidates.ts';
import { DetectionProfile } from './profiles.ts';
import { type DetectionPass, metresPerRoundTripSecond, type SpliceDetection } from './splice-detection.ts';
import { computeTailingThreshold, computeThresholds } from './thresholds.ts';

const MAX_DETECTION_PASSES = 50;

/**
 * Looks for events with longer and longer filters. Short ones show where an event is, long ones also show small events.
 */
export function createDetectionPasses(detection: SpliceDetection): void {
  const { deltaT, pulseWidth } = detection;
  const { first, last } = filterWindows(detection);
  let passes = 0;
  // The first window is tried even if it exceeds the last. With 2 and 100, the windows are 2, 8,
  // 32 and 128, since 512 is above 150.
  for (let window = first; passes === 0 || window <= 1.5 * last; window *= 4) {
    passes++;
    if (passes > MAX_DETECTION_PASSES) {
      console.warn(`createDetectionPasses: safety limit of ${MAX_DETECTION_PASSES} passes reached, aborting`);
      return;
    }
    const diffWindow = Math.ceil(Math.max(3, 6e-9 / deltaT, (0.5 * pulseWidth) / deltaT, 2 * window));
    const pass = createDetectionPass(detection, window, diffWindow);
    if (!pass) continue;
    // Returning keeps the passes stored so far. A pass of 1000 samples allows a filter of 50, and
    // later windows would only be longer.
    if (pass.filterLengthSamples > pass.filteredSamples.length / 20) return;
    if (!computeThresholds(detection, pass)) return;
    computeTailingThreshold(detection, pass);
    extractEventCandidates(pass);
    pass.eventCandidates = cleanEventCandidates(pass);
    detection.detectionPasses.push(pass);
  }
}

/**
 * Returns the lengths of the first and the last filter in samples. The last one used can be up to 1.5 times as long.
 */
function filterWindows({ profile, deltaT, pulseWidth, otdrTest }: SpliceDetection): { first: number; last: number } {
  const sampleM = deltaT * metresPerRoundTripSecond(otdrTest.indexOfRefraction);
  const samples = (metres: number) => Math.round(metres / sampleM);
  const pulseM = (pulseWidth / deltaT) * sampleM;
  const usualLast = Math.max(samples(300), samples(4 * pulseM));
  // The result is never below `least`, because a window of 0 would stay 0 when multiplied by 4.
  const atLeast = (metres: number, pulseShare: number, least = 1) =>
    Math.max(least, samples(metres), samples(pulseM * pulseShare));
  switch (profile) {
    case DetectionProfile.HCF_BIDIR:
      return { first: atLeast(50, 1 / 4, 2), last: Math.min(samples(400), usualLast) };
    case DetectionProfile.HCF_UNIDIR: {
      // With equal ends there is a single pass: four times the window is already beyond 1.5 times
      // the last.
      const only = atLeast(6, 1 / 10);
      return { first: only, last: only };
    }
    case DetectionProfile.SMF_STD:
      return { first: atLeast(0.5, 1 / 4), last: Math.min(samples(2000), usualLast) };
    case DetectionProfile.SMF_BIDIR:
      return { first: atLeast(0.5, 1 / 4), last: Math.min(samples(1000), usualLast) };
  }
}

/** Returns undefined when the trace is too short for the window, or the signal too weak. */
export function createDetectionPass(
  detection: SpliceDetection,
  window: number,
  diffWindow: number,
): DetectionPass | undefined {
  const { dbTrace, linearTrace, rbsProfile, deltaT, pulseWidth, params, otdrTest } = detection;
  if (window >= dbTrace.length / 2) return undefined;
  // Averaging lowers the noise with the square root of the window: 4 samples leave the floor
  // unchanged, 400 lower it by 5 dB.
  const filteredNoiseLevelDb = otdrTest.noiseFloor98Db - 5 * Math.log10(Math.sqrt(window / 4));
  const tenMetres = Math.floor(10 / (deltaT * metresPerRoundTripSecond(otdrTest.indexOfRefraction)));
  const threshold = filteredNoiseLevelDb + params.minSnrForLogDetection;
  const end = findEndOfSignalIdxBack(rbsProfile, threshold, Math.max(window, tenMetres));
  if (end < 0) return undefined;

  const group = groupSizeFor(window);
  // Means are taken of the light, not of the dB values, which would give too low a level. From
  // here on, lengths count groups instead of samples of the trace.
  const filtered = filterGroupMeans(linearTrace.subarray(0, end), group, Math.round(window / group), deltaT);
  const { filteredSamples: light, adjustedDeltaT, adjustedFilterWindow } = filtered;
  if (light.length < 10) return undefined;
  // The inner limit keeps the logarithm finite, and the outer one stops levels from falling below
  // the noise of this pass.
  const filteredSamples = light.map((v) => Math.max(5 * Math.log10(Math.max(v, 1e-20)), filteredNoiseLevelDb));
  // The differential spans at least one sample more than the filter. A window of 64 in groups of 4
  // gives 16.
  const diffLengthSamples = Math.max(adjustedFilterWindow + 1, Math.floor(diffWindow / group));
  return {
    filteredSamples,
    filteredNoiseLevelDb,
    diffLengthSamples,
    pulseWidth,
    diffSamples: diffTrace(filteredSamples, diffLengthSamples),
    deltaT: adjustedDeltaT,
    firstSampleTof: ((group - 1) / 2) * deltaT, // the middle of the first group
    filterLengthSamples: adjustedFilterWindow,
    upperLimit: new Float64Array(light.length),
    lowerLimit: new Float64Array(light.length),
    diffFiberAtt: 0,
    tailingMask: new Uint8Array(light.length),
    eventCandidates: [],
  };
}
