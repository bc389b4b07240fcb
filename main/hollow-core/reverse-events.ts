import type { DetailedEvent } from '#cdm';

/** The types of events near the ends of a link, and their types when the link is seen from the other end. */
const typeFromOtherEnd: Readonly<Record<string, string>> = {
  Launch_Cable: 'Receive_Cable',
  Receive_Cable: 'Launch_Cable',
  HCF_Adaptor_S2H: 'HCF_Adaptor_H2S',
  HCF_Adaptor_H2S: 'HCF_Adaptor_S2H',
};

/**
 * Returns the events of a trace as they are on the reversed trace. Losses stay as they were measured. `newKmOf`
 * converts distances.
 */
export function reverseEvents(
  events: readonly DetailedEvent[],
  samples: number,
  newKmOf: (km: number) => number,
): DetailedEvent[] {
  const reversed = (index: number | undefined) => (index === undefined ? undefined : samples - 1 - index);
  const last = events.length - 1;
  const reversedType = (type: string, index: number) => {
    if (index === 0) return 'FiberEnd';
    if (index === last) return 'ConnectorOtdr';
    return typeFromOtherEnd[type] ?? type;
  };
  const reverse = (event: DetailedEvent, index: number): DetailedEvent => {
    const { sectionLength, Slope } = events[index + 1] ?? {}; // the section behind the event is now the one before it
    return {
      ...event,
      eventId: last - index + 1,
      distance: event.distance === undefined ? undefined : newKmOf(event.distance),
      sectionLength,
      Slope,
      EventType: reversedType(event.EventType ?? '', index),
      EndPrev: reversed(event.StartNext),
      StartCurrent: reversed(event.EndCurrent),
      EndCurrent: reversed(event.StartCurrent),
      StartNext: reversed(event.EndPrev),
      PeakPoint: reversed(event.PeakPoint),
    };
  };
  return events.map(reverse).reverse();
}
