import { isFromB, linkEndKm } from '#readings/events/match-events';
import type { Measurement } from '#readings/measurements';
import type { Trace } from '#readings/trace/trace';

/** Turns the traces that were measured from end B, so that all count from A, as the event table does. */
export const tracesFromA = (traces: readonly Trace[], measurements: readonly Measurement[]): Trace[] =>
  traces.map((trace, place) => {
    const { lengthKm } = measurements[place]!;
    const endKm = linkEndKm({ events: trace.events, lengthKm });
    return isFromB(measurements[place]!) && endKm > 0 ? turned(trace, endKm) : trace;
  });

/** What lies behind the end of its fibre has no place on the link. */
function turned({ noiseKm: _, km, db, events, ...others }: Trace, linkEndKm: number): Trace {
  const behind = km.findIndex((each) => each > linkEndKm);
  const count = behind < 0 ? km.length : behind;
  return {
    ...others,
    km: km
      .slice(0, count)
      .reverse()
      .map((each) => linkEndKm - each),
    db: db.slice(0, count).reverse(),
    events: events.map((event) => ({ ...event, km: linkEndKm - event.km })),
  };
}
