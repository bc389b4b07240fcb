import type { CDM, DetailedEvent } from '#cdm';
import { measurementsOf } from '#readings/measurements';
import { sampleAt } from '#readings/trace/levels';
import { USUAL_PULSE_KM } from '#readings/trace/trace';
import { eventListOf, insertEvent, numberEvents, sampleRangeOf, type EventList } from './event-list.ts';
import type { EventNature } from './event-nature.ts';
import { newEvent } from './insert-event.ts';
import { moveDistances } from './move-distances.ts';

const MAX_SEARCH_RADIUS_M = 500;
/** There is room for a new event when others are at least this far away. Long pulses need more. */
const MIN_FREE_BEFORE_KM = 0.005;
const MIN_FREE_BEHIND_KM = 0.008;

/**
 * Inserts an event into the first measured result, with a given loss instead of a measured one. `positionM` counts from
 * the start of the fibre. Returns false when another event is too near.
 */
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
  const freeFrom = sampleAt(samples, km - Math.max(MIN_FREE_BEFORE_KM, pulseKm));
  const freeTo = sampleAt(samples, km + Math.max(MIN_FREE_BEHIND_KM, 2 * pulseKm));
  const index = events.findIndex((next, nextIndex) => {
    const previous = events[nextIndex - 1];
    return previous && sampleRangeOf(list, previous).end <= freeFrom && sampleRangeOf(list, next).start >= freeTo;
  });
  if (index < 0) return false;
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
  insertEvent(list, index, event);
  numberEvents(events);
  return true;
}

/**
 * Marks the event nearest to a position as the start of the fibre under test, and adds one when none is near. Distances
 * of the first measured result then count from this event. `position` is in the unit of these distances.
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
  const sampleSpacing = (list.samples.km[1]! - list.samples.km[0]!) / list.kmPerUnit;
  const shiftDistance = forceShiftDistance ?? sampleSpacing * Math.round((event.distance ?? 0) / sampleSpacing);
  const [measurement] = measurementsOf(document);
  if (shiftDistance) moveDistances(document, measurement!, shiftDistance * list.kmPerUnit);
  if (list.measured.fiberLengthM) list.measured.fiberLengthM -= shiftDistance * list.kmPerUnit * 1000;
  return { success: true, shiftDistance };
}

/**
 * Marks the event nearest to a position as the end of the fibre under test, and adds one when none is near. Unlike
 * `setStartEvent`, changes no distances.
 */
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

/**
 * Tags the event nearest to the position and returns it. Adds an event when none is near. Returns undefined and changes
 * nothing when there is no room for it.
 */
function tagNearest(document: CDM, list: EventList, boundary: Boundary): DetailedEvent | undefined {
  const { position, tag, nature, minToleranceM, loss, comments } = boundary;
  const { samples, events, measured, kmPerUnit } = list;
  if (samples.km.length < 2) return undefined;
  const isTagged = ({ EventType }: DetailedEvent) => EventType === tag;
  const taggedBefore = events.find(isTagged);
  if (taggedBefore) taggedBefore.EventType = 'AUTO';

  const km = position * kmPerUnit;
  const fivePercentM = 50 * km;
  const pulseM = 1000 * (samples.pulseKm ?? USUAL_PULSE_KM);
  const radiusM = Math.min(MAX_SEARCH_RADIUS_M, Math.max(minToleranceM, fivePercentM, pulseM));
  const radiusSamples = Math.floor(radiusM / 1000 / (samples.km[1]! - samples.km[0]!));
  const targetSample = sampleAt(samples, km);
  const samplesAway = (event: DetailedEvent) => {
    const { start, end } = sampleRangeOf(list, event);
    const edge = measured.direction === 'BA_REV' ? end : start; // a reversed trace was measured from the other end
    return Math.abs(edge - targetSample);
  };
  const [nearest] = events
    .filter((event) => samplesAway(event) <= radiusSamples)
    .sort((one, other) => samplesAway(one) - samplesAway(other));
  if (nearest) {
    Object.assign(nearest, { EventType: tag, EventNature: nature, ...(comments && { Comments: comments }) });
  } else if (!insertEventWithoutMeasure(document, km * 1000, loss, nature, tag, comments)) {
    if (taggedBefore) taggedBefore.EventType = tag;
    return undefined;
  }
  measured.eventsEdited = true;
  return events.find(isTagged);
}
