import { maxIndex } from 'd3-array';
import { groupMeans } from './signal/dsp-tools.ts';
import { causalMovingAverage } from './signal/filters.ts';
import { xcorrFull } from './signal/cross-correlation.ts';
import type { Adapters } from './find-adapters.ts';
import { type OneWayTrace, pulseSamples } from './one-way-trace.ts';

/** When the shift differs from that of the adapters by more than this, the correlation has matched the wrong events. */
const MAX_SHIFT_ERROR_PULSES = 4;
/**
 * Larger changes of the level are limited to this height, since the height of a reflection depends on the instrument.
 */
const MAX_EDGE_DB = 3;

/** The traces are compared in groups of samples. Smaller groups would not align them better. */
const GROUPS_PER_PULSE = 20;

/**
 * Returns the shift between two traces: sample `i` of `a` and sample `i + shift` of the reversed trace from B show the
 * same fibre. When the best match doesn't fit the adapters, only shifts near theirs are compared.
 */
export function alignTraces(
  a: OneWayTrace,
  reversed: OneWayTrace,
  adaptersInA?: Adapters,
  adaptersInReversed?: Adapters,
): number {
  const pulse = pulseSamples(a);
  const group = Math.max(1, Math.floor(pulse / GROUPS_PER_PULSE));
  const edgesOfA = groupMeans(edges(a), group);
  const edgesOfB = groupMeans(edges(reversed), group);
  const correlation = xcorrFull(edgesOfA, edgesOfB);
  const indexOfNoShift = edgesOfB.length - 1;
  /** Returns the best shift in a range; undefined when the traces are too long to be compared. */
  const bestShift = (from: number, to: number) => {
    const first = Math.max(Math.floor(indexOfNoShift - to / group), 0);
    const end = Math.ceil(indexOfNoShift - from / group) + 1;
    const highest = maxIndex(correlation.subarray(first, end));
    return highest < 0 ? undefined : (indexOfNoShift - first - highest) * group;
  };
  const shift = bestShift(-Infinity, Infinity);
  if (!adaptersInA || !adaptersInReversed) return shift ?? 0;

  const shiftOfFirst = adaptersInReversed.first.start - adaptersInA.first.start;
  const shiftOfLast = adaptersInReversed.last.start - adaptersInA.last.start;
  const expected = Math.round((shiftOfFirst + shiftOfLast) / 2);
  const tolerance = MAX_SHIFT_ERROR_PULSES * Math.max(Math.round(pulse), 1);
  if (shift !== undefined && Math.abs(shift - expected) <= tolerance) return shift;
  const reach = 2 * tolerance + Math.abs(shiftOfFirst - shiftOfLast);
  return bestShift(expected - reach, expected + reach) ?? expected;
}

/**
 * Returns how much the level changes over half a pulse. This shows where events are, but not how high their peaks are.
 */
function edges(trace: OneWayTrace): Float64Array {
  const pulse = pulseSamples(trace);
  const levels = trace.db.map((level) => Math.max(level, trace.noiseFloorDb));
  const smooth = causalMovingAverage(levels, Math.max(2, Math.round(pulse / 4))) ?? levels;
  const span = Math.max(2, Math.round(pulse / 2));
  return smooth.map((level, i) => {
    const change = i < span ? 0 : level - smooth[i - span]!;
    return Math.max(-MAX_EDGE_DB, Math.min(MAX_EDGE_DB, change));
  });
}

/** Returns the trace in reverse order, as if it ran from the other end. */
export const reverseTrace = (trace: OneWayTrace): OneWayTrace => ({ ...trace, db: trace.db.toReversed() });

export function reverseAdapters({ first, last }: Adapters, samples: number): Adapters {
  const reverse = ({ start, end }: Adapters['first']) => ({ start: samples - 1 - end, end: samples - 1 - start });
  return { first: reverse(last), last: reverse(first) };
}
