import { maxIndex } from 'd3-array';
import { groupMeans } from './signal/dsp-tools.ts';
import { causalMovingAverage } from './signal/filters.ts';
import { xcorrFull } from './signal/cross-correlation.ts';
import type { Adaptors } from './find-adaptors.ts';
import { type OneWay, pulseSamples } from './one-way.ts';

/** In pulses: how far the correlation may lie from what the adaptors say before it counts as a wrong peak. */
const TOLERANCE = 4;
/** A reflection is as high as the instrument shows it, a change of fibre is not. */
const HIGHEST_EDGE_DB = 3;

/** Groups of samples are compared, so many to a pulse: no more would place the traces better. */
const GROUPS_A_PULSE = 20;

/**
 * How many samples further on the turned B trace shows the same fibre. Far from what the adaptors say, only peaks near
 * them count.
 */
export function alignTraces(a: OneWay, turned: OneWay, inA?: Adaptors, inTurned?: Adaptors): number {
  const pulse = pulseSamples(a);
  const group = Math.max(1, Math.floor(pulse / GROUPS_A_PULSE));
  const edgesOfB = groupMeans(edges(turned), group);
  const values = xcorrFull(groupMeans(edges(a), group), edgesOfB);
  const zero = edgesOfB.length - 1;
  /** The best shift between two; nothing where the traces are too long to be compared. */
  const best = (from: number, to: number) => {
    const first = Math.max(Math.floor(zero - to / group), 0);
    const highest = maxIndex(values.subarray(first, Math.ceil(zero - from / group) + 1));
    return highest < 0 ? undefined : (zero - first - highest) * group;
  };
  const shift = best(-Infinity, Infinity);
  if (!inA || !inTurned) return shift ?? 0;

  const [starts, ends] = [inTurned.first.start - inA.first.start, inTurned.last.start - inA.last.start];
  const implied = Math.round((starts + ends) / 2);
  const tolerance = TOLERANCE * Math.max(Math.round(pulse), 1);
  if (shift !== undefined && Math.abs(shift - implied) <= tolerance) return shift;
  const reach = 2 * tolerance + Math.abs(starts - ends);
  return best(implied - reach, implied + reach) ?? implied;
}

/** How the level changes over half a pulse: edges count, the height of peaks does not. */
function edges(trace: OneWay): Float64Array {
  const pulse = pulseSamples(trace);
  const levels = trace.db.map((level) => Math.max(level, trace.noiseFloorDb));
  const smooth = causalMovingAverage(levels, Math.max(2, Math.round(pulse / 4))) ?? levels;
  const span = Math.max(2, Math.round(pulse / 2));
  return smooth.map((level, i) => {
    const change = i < span ? 0 : level - smooth[i - span]!;
    return Math.max(-HIGHEST_EDGE_DB, Math.min(HIGHEST_EDGE_DB, change));
  });
}

/** The trace as it would run from the other end. */
export const turnTrace = (trace: OneWay): OneWay => ({ ...trace, db: trace.db.toReversed() });

export function turnAdaptors({ first, last }: Adaptors, samples: number): Adaptors {
  const turn = ({ start, end }: Adaptors['first']) => ({ start: samples - 1 - end, end: samples - 1 - start });
  return { first: turn(last), last: turn(first) };
}
