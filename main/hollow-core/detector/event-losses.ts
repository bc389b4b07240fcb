import { extent, maxIndex } from 'd3-array';
import type { EventInternal, FiberSection } from './event-internal.ts';
import { hcfMeanLevel } from './line-fit.ts';
import { DetectionProfile } from './profiles.ts';
import { metresPerRoundTripSecond, type SpliceDetection } from './splice-detection.ts';

/** A peak counts as a reflection when it is this much higher than the fibre, and this many times the fibre's noise. */
const MIN_PEAK_DB = 0.4;
const MIN_PEAK_TO_NOISE = 6;

/** Measures the loss of each event: the step from the line of the fibre before it to that of the fibre behind it. */
export function measureEventLosses(detection: SpliceDetection, events: readonly EventInternal[]): void {
  const hasAdapters = events.some(({ attributes }) => attributes);
  for (const event of events) {
    const { previousFiber, nextFiber } = event;
    if (previousFiber && nextFiber) {
      event.loss = previousFiber.endCl - nextFiber.startCl;
      measurePeak(detection, event, previousFiber, nextFiber);
    } else if (detection.profile === DetectionProfile.HCF_BIDIR) {
      event.loss = lossAtEdge(detection, event);
      if (previousFiber && !hasAdapters) event.isBidiEndBoundary = true;
    }
  }
}

function measurePeak(
  { dbTrace, deltaT, otdrTest }: SpliceDetection,
  event: EventInternal,
  before: FiberSection,
  behind: FiberSection,
): void {
  const levels = dbTrace.subarray(event.startIdx, event.endIdx + 1);
  if (!levels.length) return;
  const peak = maxIndex(levels);
  const minHeightDb = ({ lsa }: FiberSection) => Math.max(MIN_PEAK_DB, MIN_PEAK_TO_NOISE * lsa.rmsNoise);
  if (levels[peak]! <= Math.max(before.endCl + minHeightDb(before), behind.startCl + minHeightDb(behind))) return;
  event.rlPeak = levels[peak]! + (otdrTest.traceDbOffset ?? 0);
  event.rlPeakPositionS = (event.startIdx + peak) * deltaT;
}

/** Solid fibre loses 0.2 dB/km. */
const SOLID_FIBER_DB_PER_S = (0.2 / 1000) * metresPerRoundTripSecond(1.468);

/**
 * Returns the loss of an adapter that has a fibre section on one side only. On the other side is a cable, often too
 * short for a section, so the level is taken where the cable is steadiest.
 */
function lossAtEdge(detection: SpliceDetection, event: EventInternal): number {
  const { previousFiber, nextFiber, startIdx, endIdx, positionIdx } = event;
  const pulse = detection.pulseWidth / detection.deltaT;
  const cableLevel = (from: number, to: number) => {
    const { level, at } = steadiestWindow(detection.dbTrace, from, to, Math.max(5, Math.round(pulse / 2)));
    return level + (at - positionIdx) * detection.deltaT * SOLID_FIBER_DB_PER_S;
  };
  const reach = Math.round(3 * pulse);
  if (nextFiber && !previousFiber) return cableLevel(startIdx - reach, startIdx) - nextFiber.startCl;
  if (previousFiber && !nextFiber) return previousFiber.endCl - cableLevel(endIdx, endIdx + reach);
  return NaN;
}

/** Returns the mean level and the middle of the window in which the level changes least. */
function steadiestWindow(levels: Float64Array, from: number, to: number, window: number) {
  const found = { level: NaN, at: NaN, spread: Infinity };
  const last = Math.min(to, levels.length) - window;
  for (let i = Math.max(0, from); i <= last; i += Math.ceil(window / 10)) {
    const [low = 0, high = 0] = extent(levels.subarray(i, i + window));
    if (high - low >= found.spread) continue;
    Object.assign(found, { level: hcfMeanLevel(levels, i, i + window), at: i + window / 2, spread: high - low });
  }
  return found;
}
