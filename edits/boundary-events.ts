import type { CDM, DetailedEvent } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { sampleAt } from '#readings/trace/levels';
import { USUAL_PULSE_KM } from '#readings/trace/trace';
import { eventListOf, insertEvent, windowOf, type EventList } from './event-list.ts';
import type { EventNature } from './event-nature.ts';
import { newEvent } from './insert-event.ts';
import { moveDistances } from './move-distances.ts';

const LONGEST_SEARCH_M = 500;

/** Puts an event where nothing else is near, on the first measured result; metres from the start of the fibre. */
export function insertEventWithoutMeasure(
  document: CDM,
  positionM: number,
  loss: number,
  nature: EventNature,
  eventType = 'AUTO',
  comments = '',
): boolean {
  const list = eventListOf(document, 0);
  if (!list) return false;
  const km = positionM / 1000;
  const { samples, events } = list;
  const { pulseKm = USUAL_PULSE_KM } = samples;
  const from = sampleAt(samples, km - Math.max(0.005, pulseKm));
  const to = sampleAt(samples, km + Math.max(0.008, 2 * pulseKm));
  const place = events.findIndex(
    (next, at) => at > 0 && windowOf(list, events[at - 1]!).end <= from && windowOf(list, next).start >= to,
  );
  if (place < 0) return false;
  const start = sampleAt(samples, km);
  const event = newEvent(list, start, {
    StartCurrent: start,
    EndCurrent: sampleAt(samples, km + 1.25 * pulseKm),
    Spliceloss: loss,
    loss,
    EventNature: nature,
    EventType: eventType,
    Comments: comments,
  });
  insertEvent(list, place, event);
  events.forEach((each, at) => (each.eventId = at + 1));
  return true;
}

/**
 * Marks where the fibre under test begins, at the event nearest to a position or at a new one, and counts the distances of
 * the first measured result from there. The position is one of its distances.
 */
export function setStartEvent(
  document: CDM,
  position: number,
  nature: EventNature = 'REFLECTION',
  minToleranceM = 3,
  forceShiftDistance?: number,
  loss = NaN,
  comments = '',
): { success: boolean; shiftDistance: number } {
  const list = eventListOf(document, 0);
  const event = list && tagNearest(document, list, { position, tag: 'START', nature, minToleranceM, loss, comments });
  if (!event) return { success: false, shiftDistance: 0 };
  const step = (list.samples.km[1]! - list.samples.km[0]!) / list.kmPerUnit;
  const shiftDistance = forceShiftDistance ?? step * Math.round((event.distance ?? 0) / step);
  const [measurement] = measurementsOf(document);
  if (shiftDistance) moveDistances(document, measurement!, shiftDistance * list.kmPerUnit);
  if (list.measured.fiberLengthM) list.measured.fiberLengthM -= shiftDistance * list.kmPerUnit * 1000;
  return { success: true, shiftDistance };
}

/** Marks where the fibre under test ends; nothing moves. */
export function setEndEvent(
  document: CDM,
  position: number,
  nature: EventNature = 'REFLECTION',
  minToleranceM = 3,
  loss = 0,
  comments = '',
): boolean {
  const list = eventListOf(document, 0);
  return Boolean(list && tagNearest(document, list, { position, tag: 'END', nature, minToleranceM, loss, comments }));
}

interface Boundary {
  position: number;
  tag: 'START' | 'END';
  nature: EventNature;
  minToleranceM: number;
  loss: number;
  comments: string;
}

/** Nothing changes when there is neither an event near the position nor room for one. */
function tagNearest(document: CDM, list: EventList, boundary: Boundary): DetailedEvent | undefined {
  const { position, tag, nature, minToleranceM, loss, comments } = boundary;
  const { samples, events, measured, kmPerUnit } = list;
  if (samples.km.length < 2) return undefined;
  const isTagged = ({ EventType }: DetailedEvent) => EventType === tag;
  const before = events.find(isTagged);
  if (before) before.EventType = 'AUTO';

  const km = position * kmPerUnit;
  const radiusM = Math.min(
    LONGEST_SEARCH_M,
    Math.max(minToleranceM, 50 * km, 1000 * (samples.pulseKm ?? USUAL_PULSE_KM)),
  );
  const radius = Math.floor(radiusM / 1000 / (samples.km[1]! - samples.km[0]!));
  const target = sampleAt(samples, km);
  const away = (event: DetailedEvent) => {
    const { start, end } = windowOf(list, event);
    return Math.abs((measured.direction === 'BA_REV' ? end : start) - target); // a turned trace shows events by their end
  };
  const near = events.filter((event) => away(event) <= radius).sort((one, other) => away(one) - away(other))[0];
  if (near) Object.assign(near, { EventType: tag, EventNature: nature, ...(comments && { Comments: comments }) });
  else if (!insertEventWithoutMeasure(document, km * 1000, loss, nature, tag, comments)) {
    if (before) before.EventType = tag;
    return undefined;
  }
  measured.eventsEdited = true;
  return events.find(isTagged);
}
