import { causalMovingAverage } from './signal/filters.ts';
import { xcorrFull } from './signal/cross-correlation.ts';
import type { Adaptors } from './find-adaptors.ts';
import { type OneWay, pulseSamples } from './one-way.ts';

/** In pulses: how far the correlation may lie from what the adaptors say before it counts as a wrong peak. */
const TOLERANCE = 4;
/** A reflection is as high as the instrument shows it, a change of fibre is not. */
const HIGHEST_EDGE_DB = 3;

/**
 * How many samples further on the turned B trace shows the same fibre. Far from what the adaptors say, only peaks near
 * them count.
 */
export function alignTraces(a: OneWay, turned: OneWay, inA?: Adaptors, inTurned?: Adaptors): number {
  const zero = turned.db.length - 1;
  const values = xcorrFull(edges(a), edges(turned));
  const highest = (from: number, to: number) => {
    let best = Math.max(from, 0);
    for (let k = best + 1; k <= Math.min(to, values.length - 1); k++) if (values[k]! > values[best]!) best = k;
    return zero - best;
  };
  const shift = highest(0, values.length - 1);
  if (!inA || !inTurned) return shift;
  const [starts, ends] = [inTurned.first.start - inA.first.start, inTurned.last.start - inA.last.start];
  const implied = Math.round((starts + ends) / 2);
  const tolerance = TOLERANCE * Math.max(Math.round(pulseSamples(a)), 1);
  const reach = 2 * tolerance + Math.abs(starts - ends);
  return Math.abs(shift - implied) > tolerance ? highest(zero - implied - reach, zero - implied + reach) : shift;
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
