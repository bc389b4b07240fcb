import { max, maxIndex, min, minIndex } from 'd3-array';
import { type EventInternal, notMeasured } from './event-internal.ts';
import type { DetectionPass } from './splice-detection.ts';

/** Returns how far to search for the position of an event, and after how many samples of plain fibre the event ends. */
function eventLengths({ pulseWidth, deltaT, filterLengthSamples }: DetectionPass) {
  const exactPulse = pulseWidth / deltaT;
  const pulse = Math.floor(exactPulse);
  const roundedPulse = exactPulse - pulse < 1e-9 ? pulse : exactPulse; // 5.000000000000001 is 5
  return {
    searchWindowSamples: filterLengthSamples + pulse,
    minPointsInBounds: Math.ceil(Math.max(3, filterLengthSamples / 4, roundedPulse)),
  };
}

interface OpenEvent {
  readonly startIdx: number;
  crossing: 'upper' | 'lower' | 'lowerToUpper';
  /** Counts samples of plain fibre. Undefined until the differential is clearly back between its limits. */
  samplesInBand?: number;
}

/**
 * Finds the events of a pass: they begin where the differential leaves the band of plain fibre. An event ends only when
 * the differential has come well back into the band and has stayed there. The start of the fibre is an event that is
 * open from the first sample.
 */
export function extractEventCandidates(pass: DetectionPass): void {
  const { diffSamples, upperLimit, lowerLimit, tailingMask, diffLengthSamples } = pass;
  const { searchWindowSamples, minPointsInBounds } = eventLengths(pass);
  const last = diffSamples.length - diffLengthSamples - 1;
  const candidates: EventInternal[] = [];
  const close = ({ startIdx, crossing }: OpenEvent, endIdx: number) => {
    const candidateOf = crossing === 'upper' ? processUpperCrossingEvent : processLowerCrossingEvent;
    candidates.push(candidateOf(pass, startIdx, endIdx, searchWindowSamples));
  };

  let open: OpenEvent | undefined = { startIdx: 0, crossing: 'upper' };
  for (let i = 1; i <= last; i++) {
    const value = diffSamples[i]!;
    const upper = upperLimit[i]!;
    const lower = lowerLimit[i]!;
    const isAbove = value > upper;
    const isBelow = value < lower;
    if (open?.crossing === 'lower' && isAbove) open.crossing = 'lowerToUpper';
    if (tailingMask[i]) continue;
    if (!open) {
      if (isAbove || isBelow) open = { startIdx: i, crossing: isAbove ? 'upper' : 'lower' };
      else if (i === last) candidates.push(candidateAt(pass, i, i, i, 'upper'));
      continue;
    }
    if (isAbove || isBelow) {
      open.samplesInBand = undefined;
      continue;
    }
    const quarter = (upper - lower) / 4;
    const isBack = open.crossing === 'lower' ? value >= lower + quarter : value <= upper - quarter;
    if (open.samplesInBand === undefined && !isBack) continue;
    open.samplesInBand = (open.samplesInBand ?? 0) + 1;
    if (open.samplesInBand < minPointsInBounds) continue;
    close(open, i - minPointsInBounds);
    open = undefined;
  }
  if (open) close(open, diffSamples.length - 1);

  for (const candidate of candidates)
    if (candidate.startIdx === 0) Object.assign(candidate, { positionIdx: 0, positionS: pass.firstSampleTof });
  pass.eventCandidates = candidates;
}

/** Returns the candidate for an event that begins with a fall of the level. It is placed where the level falls most. */
export const processUpperCrossingEvent = (pass: DetectionPass, startIdx: number, endIdx: number, window: number) =>
  candidateFrom(pass, startIdx, endIdx, window, 'upper');

/** Returns the candidate for an event that begins with a rise of the level. It is placed where the level rises most. */
export const processLowerCrossingEvent = (pass: DetectionPass, startIdx: number, endIdx: number, window: number) =>
  candidateFrom(pass, startIdx, endIdx, window, 'lower');

function candidateFrom(
  pass: DetectionPass,
  startIdx: number,
  endIdx: number,
  window: number,
  crossing: 'upper' | 'lower',
): EventInternal {
  const { diffSamples } = pass;
  const searched = diffSamples.subarray(startIdx, startIdx + window);
  const positionIdx = startIdx + (crossing === 'upper' ? maxIndex(searched) : minIndex(searched));
  const minEndIdx = positionIdx + window;
  const end = endIdx < minEndIdx ? Math.min(minEndIdx, diffSamples.length - 1) : endIdx;
  return candidateAt(pass, startIdx, positionIdx, end, crossing);
}

function candidateAt(
  pass: DetectionPass,
  startIdx: number,
  positionIdx: number,
  endIdx: number,
  crossingType: 'upper' | 'lower',
): EventInternal {
  const secondsTo = (index: number) => pass.firstSampleTof + index * pass.deltaT;
  const values = pass.diffSamples.subarray(startIdx, endIdx + 1);
  const extreme = pass.diffSamples[positionIdx]!;
  return {
    startIdx,
    positionIdx,
    endIdx,
    crossingType,
    startS: secondsTo(startIdx),
    positionS: secondsTo(positionIdx),
    endS: secondsTo(endIdx),
    localMinLimit: pass.lowerLimit[startIdx]!,
    localMaxLimit: pass.upperLimit[startIdx]!,
    maxPositiveValue: crossingType === 'upper' ? extreme : max(values)!,
    minNegativeValue: crossingType === 'lower' ? extreme : min(values)!,
    mergedCount: 0,
    ...notMeasured,
  };
}
