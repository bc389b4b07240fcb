import type { EventInternal } from './event-internal.ts';
import { type LsaResult, lsaValue, performLSA } from './line-fit.ts';
import { metresPerRoundTripSecond, type SpliceDetection } from './splice-detection.ts';

/** An event begins where the level differs from the line of the fibre by more than this many times the noise. */
const DEPARTURE_TO_NOISE = 5;
/**
 * An event that changes the level by less than this many times the noise isn't moved: the noise hides where it begins.
 */
const MARGINAL_TO_NOISE = 10;

/**
 * Moves the start of each event to where the trace first leaves the fibre before it. The adapters of a loss profile
 * stay where they were found.
 */
export function fineTuneEventStartPositions(detection: SpliceDetection, events: readonly EventInternal[]): void {
  const { dbTrace, deltaT, pulseWidth, otdrTest } = detection;
  const minSectionS = Math.max(2 * pulseWidth, 10 / metresPerRoundTripSecond(otdrTest.indexOfRefraction));
  for (const event of events) {
    const { previousFiber, endIdx } = event;
    if (event.attributes || !previousFiber || previousFiber.lengthS < minSectionS) continue;
    const { lsa } = previousFiber;
    if (!(lsa.rmsNoise > 0) || isMarginal(event, lsa, deltaT)) continue;

    const start = Math.max(lastOnFiber(dbTrace, lsa, endIdx), startSeenByA(detection, event, lsa));
    if (start < 0) continue;
    event.startIdx = start;
    event.positionIdx = start;
    event.startS = start * deltaT;
    event.positionS = start * deltaT;
  }
}

/**
 * Returns the sample at which the trace from A leaves the fibre, or -1 when this trace doesn't show the event. The loss
 * profile seems to leave the fibre too early, since reflections seen from B have their tails before the event.
 */
function startSeenByA(
  { otdrTest: { directionA }, deltaT }: SpliceDetection,
  { loss, endIdx }: EventInternal,
  { startIndex, endIndex }: LsaResult,
): number {
  if (!directionA) return -1;
  const fit = performLSA(directionA, startIndex, endIndex, deltaT);
  const isSeen = lastOnFiber(directionA, fit, endIdx, Math.abs(loss) / 2) >= 0;
  return isSeen ? lastOnFiber(directionA, fit, endIdx) : -1;
}

/** Returns the last sample before the levels leave the fitted line, or -1 when they follow it up to `endIdx`. */
function lastOnFiber(
  levels: Float64Array,
  fit: LsaResult,
  endIdx: number,
  maxOffsetDb = DEPARTURE_TO_NOISE * fit.rmsNoise,
) {
  for (let i = fit.endIndex + 1; i <= Math.min(endIdx, levels.length - 1); i++)
    if (Math.abs(levels[i]! - lsaValue(fit, i)) > maxOffsetDb) return i - 1;
  return -1;
}

function isMarginal({ loss, rlPeak, rlPeakPositionS }: EventInternal, fit: LsaResult, deltaT: number): boolean {
  const peak = Number.isNaN(rlPeak) ? 0 : Math.abs(rlPeak - lsaValue(fit, Math.round(rlPeakPositionS / deltaT)));
  return Math.max(Math.abs(loss), peak) <= MARGINAL_TO_NOISE * fit.rmsNoise; // false when the loss is NaN
}
