import { bisectLeft } from 'd3-array';
import { xOf, yOf, type Plot } from './plot.ts';
import type { EventReading } from '#readings/events/read-events';
import type { Trace } from '#readings/trace/trace';

const MAX_TRACE_DISTANCE_PX = 10;
const MAX_EVENT_DISTANCE_PX = 5;

export interface TracePoint {
  readonly trace: number;
  readonly km: number;
  readonly db: number;
  readonly x: number; // px
  readonly y: number;
  /** The event of this trace at the pointer, if there is one. */
  readonly event?: EventReading;
}

/** Returns the sample above or below the pointer on the nearest trace. Returns undefined when no trace is close. */
export function nearestTrace(
  traces: readonly Trace[],
  plot: Plot,
  x: number,
  y: number,
  isConsidered: (trace: number) => boolean,
): TracePoint | undefined {
  const pxPerKm = plot.width / (plot.right - plot.left);
  const pointerKm = plot.left + x / pxPerKm;
  let nearestPx = Infinity;
  let nearest = -1;
  let sample = 0;
  traces.forEach(({ km, db }, index) => {
    if (!km.length || !isConsidered(index)) return;
    const below = Math.min(bisectLeft(km, pointerKm), km.length - 1);
    for (let i = Math.max(below - 1, 0); i <= Math.min(below + 1, km.length - 1); i++) {
      const distancePx = Math.abs(y - yOf(plot, db[i]!));
      if (distancePx >= nearestPx) continue;
      nearestPx = distancePx;
      nearest = index;
      sample = i;
    }
  });
  if (nearestPx > MAX_TRACE_DISTANCE_PX) return undefined;
  const trace = traces[nearest]!;
  const km = trace.km[sample]!;
  const db = trace.db[sample]!;
  const event = trace.events.find((reading) => Math.abs(reading.km - pointerKm) * pxPerKm <= MAX_EVENT_DISTANCE_PX);
  return { trace: nearest, km, db, x: xOf(plot, km), y: yOf(plot, db), event };
}
