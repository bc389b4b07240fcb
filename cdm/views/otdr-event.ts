import type { CdmEvent, DetailedEvent } from '../events/event.ts';

/** A record of either event list. */
export type EventRecord = DetailedEvent & CdmEvent;

/** An event from either list. `distance` and `sectionLength` are in the unit of this list. */
export interface OtdrEvent {
  /** In capitals; '' when the record has none. */
  type: string;
  distance?: number;
  /** May be -99999, like `reflectanceDb` and `slopeDbKm`. */
  lossDb?: number;
  reflectanceDb?: number;
  slopeDbKm?: number;
  sectionLength?: number;
  isManual: boolean;
  raw?: EventRecord;
}

export const eventType = (event: EventRecord | undefined): string =>
  String(event?.EventType ?? event?.eventType ?? event?.type ?? '').toUpperCase();

export function normalizeEvent(event: EventRecord | undefined): OtdrEvent {
  return {
    type: eventType(event),
    distance: event?.distance ?? event?.distanceM,
    // An event can have -99999 as `Spliceloss` and its real loss as `loss`, so `Spliceloss` comes last.
    lossDb: event?.lossdB ?? event?.loss ?? event?.Spliceloss ?? undefined,
    reflectanceDb: event?.reflectancedB ?? event?.ReflectionLoss ?? undefined,
    slopeDbKm: event?.slopedBkm ?? event?.slopedB ?? event?.Slope ?? event?.slope ?? undefined,
    sectionLength: event?.sectionLength ?? event?.sectionLengthM,
    isManual: Boolean(event?.isManualEvent ?? event?.bEvtUtilisateur),
    raw: event,
  };
}

export const startEventIn = <Event extends EventRecord>(events: readonly Event[] | undefined) =>
  events?.find((event) => eventType(event) === 'START');

export const endEventIn = <Event extends EventRecord>(events: readonly Event[] | undefined) =>
  events?.find((event) => eventType(event) === 'END');

/** Returns the events of the analysed fibre: between START and END, else between the first and the last event. */
export function eventsBetweenBoundariesIn<Event extends EventRecord>(
  events: readonly Event[] | undefined,
  includeBoundaries = false,
): readonly Event[] {
  if (!events?.length) return [];
  const types = events.map(eventType);
  const start = types.lastIndexOf('START');
  const end = types.lastIndexOf('END');
  if (start >= 0 && end >= 0)
    return includeBoundaries ? events.slice(start, end + 1) : events.slice(start + 1, Math.max(end, start + 1));
  return includeBoundaries ? events : events.slice(1, -1);
}
