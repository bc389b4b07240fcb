import { bisectLeft } from 'd3-array';
import { xOf, yOf, type Plot } from './plot.ts';
import type { EventReading } from '#readings/events/read-events';
import type { Trace } from '#readings/trace/trace';

export interface TracePoint {
  readonly trace: number;
  readonly km: number;
  readonly db: number;
  readonly x: number; // px
  readonly y: number;
  /** An event of this trace within 5 px of the pointer. */
  readonly event?: EventReading;
}

/** The sample under the pointer: at most 10 px above or below it, of the nearest trace. */
export function nearestTrace(
  traces: readonly Trace[],
  plot: Plot,
  x: number,
  y: number,
  considered: (trace: number) => boolean,
): TracePoint | undefined {
  const perKm = plot.width / (plot.right - plot.left);
  const pointer = plot.left + x / perKm;
  let nearest = Infinity; // px
  let found = -1;
  let sample = 0;
  traces.forEach(({ km, db }, place) => {
    if (!km.length || !considered(place)) return;
    const at = Math.min(bisectLeft(km, pointer), km.length - 1);
    for (let i = Math.max(at - 1, 0); i <= Math.min(at + 1, km.length - 1); i++) {
      const distance = Math.abs(y - yOf(plot, db[i]!));
      if (distance >= nearest) continue;
      nearest = distance;
      found = place;
      sample = i;
    }
  });
  if (nearest > 10) return undefined;
  const trace = traces[found]!;
  const km = trace.km[sample]!;
  const db = trace.db[sample]!;
  const event = trace.events.find((event) => Math.abs(event.km - pointer) * perKm <= 5);
  return { trace: found, km, db, x: xOf(plot, km), y: yOf(plot, db), event };
}
