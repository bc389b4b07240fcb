import { type EventInternal, notMeasured } from './event-internal.ts';
import type { DetectionPass } from './splice-detection.ts';

/** Merges candidates that are too close together to be separate events. */
export function cleanEventCandidates(pass: DetectionPass): EventInternal[] {
  const { pulseWidth, deltaT, filterLengthSamples, eventCandidates } = pass;
  const pulse = Math.round(pulseWidth / deltaT);
  const lossMinLength = Math.round(1.25 * pulse + 1.5 * filterLengthSamples);
  const reflectanceMinLength = Math.round(2.5 * pulse) + filterLengthSamples;
  const classify = (event: EventInternal) => classifyEventAndComputeMinEnd(event, lossMinLength, reflectanceMinLength);

  const cleaned: EventInternal[] = [];
  let next = 0;
  while (next < eventCandidates.length) {
    let event = eventCandidates[next]!;
    next++;
    let [eventType, minEndIdx] = classify(event);
    let mergedCount = 0;
    while (next < eventCandidates.length && eventCandidates[next]!.startIdx < minEndIdx) {
      event = mergeTwoEvents(event, eventCandidates[next]!, minEndIdx, pass);
      next++;
      mergedCount++;
      [eventType, minEndIdx] = classify(event);
      if (eventType === 'neg_loss') eventType = 'undetermined';
    }
    cleaned.push({ ...event, eventType, mergedCount });
  }
  return cleaned;
}

/** Returns the type of a candidate, and the first sample at which another event can begin. */
export function classifyEventAndComputeMinEnd(
  event: EventInternal,
  lossMinLength: number,
  reflectanceMinLength: number,
): [NonNullable<EventInternal['eventType']>, number] {
  const { startIdx, endIdx, localMinLimit, localMaxLimit, minNegativeValue, maxPositiveValue } = event;
  const afterLoss = Math.max(endIdx, startIdx + lossMinLength);
  if (event.crossingType !== 'lower') return ['loss', afterLoss];
  // behind a peak, but not behind a gain, the level falls by about as much as it has risen
  const isGain = maxPositiveValue < localMaxLimit - 0.5 * Math.abs(minNegativeValue - localMinLimit);
  return isGain ? ['neg_loss', afterLoss] : ['reflectance', Math.max(endIdx, startIdx + reflectanceMinLength)];
}

/** Merges two candidates. The result has the position of the first one, and the limit that the first one crossed. */
export function mergeTwoEvents(
  first: EventInternal,
  second: EventInternal,
  minEndIdx: number,
  { firstSampleTof, deltaT }: DetectionPass,
): EventInternal {
  const endIdx = Math.max(minEndIdx - 1, second.endIdx);
  return {
    ...first,
    endIdx,
    endS: firstSampleTof + endIdx * deltaT,
    maxPositiveValue: Math.max(first.maxPositiveValue, second.maxPositiveValue),
    minNegativeValue: Math.min(first.minNegativeValue, second.minNegativeValue),
    eventType: 'undetermined',
    mergedCount: 0,
    ...notMeasured,
  };
}
