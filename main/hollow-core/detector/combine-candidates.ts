import { roundHalfEven } from '../signal/dsp-tools.ts';
import { type EventInternal, notMeasured } from './event-internal.ts';
import { DetectionProfile } from './profiles.ts';
import type { SpliceDetection } from './splice-detection.ts';

/** Adds the adapters of a loss profile, which were found on the traces that it was made from. */
export function addLossProfileBoundaryEvents(detection: SpliceDetection): boolean {
  const { profile, otdrTest } = detection;
  const found = otdrTest.hcfBoundaryIndices;
  const isLossProfile = profile === DetectionProfile.HCF_BIDIR || profile === DetectionProfile.SMF_BIDIR;
  if (!isLossProfile || !found || !(found.startIdx >= 0 && found.endIdx >= 0)) return false;
  detection.detectedEvents.push(boundaryEvent(detection, found.startIdx, found.startEndIdx, found.startPosIdx), {
    ...boundaryEvent(detection, found.endIdx, found.endEndIdx, found.endPosIdx),
    isBidiEndBoundary: true,
  });
  return true;
}

function boundaryEvent(
  { dbTrace, deltaT }: SpliceDetection,
  startIdx: number,
  endIdx: number,
  positionIdx = startIdx,
): EventInternal {
  const level = dbTrace[positionIdx] ?? 0;
  return {
    startIdx,
    positionIdx,
    endIdx,
    startS: startIdx * deltaT,
    positionS: positionIdx * deltaT,
    endS: endIdx * deltaT,
    localMinLimit: 0,
    localMaxLimit: 0,
    maxPositiveValue: level,
    minNegativeValue: level,
    crossingType: 'initial',
    eventType: 'loss',
    mergedCount: 1,
    attributes: 'LOSS_PROFILE',
    ...notMeasured,
  };
}

/**
 * Returns the events of all passes in one list, in samples of the trace. When several passes have found an event, the
 * one with the shortest filter is used, since it shows best where the event is.
 */
export function combineEventCandidates(detection: SpliceDetection): EventInternal[] {
  const combined = [...detection.detectedEvents];
  const passes = detection.detectionPasses.toSorted(
    (a, b) => a.filterLengthSamples * a.deltaT - b.filterLengthSamples * b.deltaT,
  );
  if (!passes.length) return combined;
  for (const candidate of passes.flatMap(({ eventCandidates }) => eventCandidates)) {
    const overlaps = combined.some(({ startS, endS }) => endS >= candidate.startS && startS <= candidate.endS);
    if (!overlaps) combined.push(convertEventToOriginalCoords(detection, candidate));
  }
  return combined.sort((a, b) => a.startIdx - b.startIdx || a.positionIdx - b.positionIdx);
}

export function convertEventToOriginalCoords(
  { dbTrace, deltaT }: SpliceDetection,
  event: EventInternal,
): EventInternal {
  // the middle of the last group of a pass can lie behind the end of the trace
  const indexAt = (seconds: number) => Math.min(roundHalfEven(seconds / deltaT), dbTrace.length - 1);
  return {
    ...event,
    startIdx: indexAt(event.startS),
    positionIdx: indexAt(event.positionS),
    endIdx: indexAt(event.endS),
  };
}
