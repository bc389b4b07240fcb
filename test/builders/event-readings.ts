import { OtdrMeasurement, type DetailedEvent } from '#cdm';
import { readEvents, type EventReading } from '#readings/events/read-events';
import type { Measurement } from '#readings/measurements';

/** Reads these events as the screens and reports do. */
export function eventReadings(eventsDetailed: DetailedEvent[]): EventReading[] {
  const source = new OtdrMeasurement(undefined, { eventsDetailed });
  return readEvents({ trace: 0, kmPerUnit: 1, source } as Measurement);
}
