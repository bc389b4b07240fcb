import { isFromB, linkEndKm } from '#readings/events/match-events';
import type { Measurement } from '#readings/measurements';
import type { Trace } from '#readings/trace/trace';

/** Turns the traces that were measured from end B around, so that all distances count from A, as in the event table. */
export const tracesFromA = (traces: readonly Trace[], measurements: readonly Measurement[]): Trace[] =>
  traces.map((trace, index) => {
    const { lengthKm } = measurements[index]!;
    const endKm = linkEndKm({ events: trace.events, lengthKm });
    return isFromB(measurements[index]!) && endKm > 0 ? reverseTrace(trace, endKm) : trace;
  });

/**
 * Returns the trace as seen from A. Samples behind the end of the fibre are left out, since they would lie before A.
 */
function reverseTrace({ noiseKm: _, km, db, events, ...others }: Trace, endKm: number): Trace {
  const firstBehind = km.findIndex((sampleKm) => sampleKm > endKm);
  const count = firstBehind < 0 ? km.length : firstBehind;
  return {
    ...others,
    km: km
      .slice(0, count)
      .reverse()
      .map((sampleKm) => endKm - sampleKm),
    db: db.slice(0, count).reverse(),
    events: events.map((event) => ({ ...event, km: endKm - event.km })),
  };
}
