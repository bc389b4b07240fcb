import type { MeasuredColumn } from './measured-columns.ts';
import type { MeasuredEvent } from './measured-event.ts';

const TOLERANCE_KM = 5;

export type EventsFrom = Pick<MeasuredColumn, 'events' | 'from'>;

/** The same event in another column: the nearest of its type, as wavelengths and directions place it differently. */
export function matchingEvent(event: MeasuredEvent, own: EventsFrom, other: EventsFrom): MeasuredEvent | undefined {
  const isFromOtherEnd = own.from && other.from && own.from !== other.from;
  const km = isFromOtherEnd ? kmFromOtherEnd(event, own) : (event.km ?? 0);
  let nearest: MeasuredEvent | undefined;
  let nearestKm = Infinity;
  for (const candidate of other.events) {
    const apartKm = Math.abs((candidate.km ?? 0) - km);
    if (candidate.type !== event.type || apartKm > TOLERANCE_KM || apartKm >= nearestKm) continue;
    [nearest, nearestKm] = [candidate, apartKm];
  }
  return nearest;
}

/** What starts and ends a trace stands against the other's start and end. */
function kmFromOtherEnd({ km = 0 }: MeasuredEvent, { events }: EventsFrom): number {
  const endKm = events.find(({ endsFiber }) => endsFiber)?.km ?? 0;
  return km > 0 && km < endKm ? endKm - km : km;
}
