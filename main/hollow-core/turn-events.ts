import type { DetailedEvent } from '#cdm';

/** What events near the ends of a link are when it is seen from the other end. */
const typeFromOtherEnd: Readonly<Record<string, string>> = {
  Launch_Cable: 'Receive_Cable',
  Receive_Cable: 'Launch_Cable',
  HCF_Adaptor_S2H: 'HCF_Adaptor_H2S',
  HCF_Adaptor_H2S: 'HCF_Adaptor_S2H',
};

/**
 * Turns the event table of a trace whose samples are now in reverse order. `newKmOf` converts distances. Losses stay as
 * they were measured.
 */
export function turnEvents(
  events: readonly DetailedEvent[],
  samples: number,
  newKmOf: (km: number) => number,
): DetailedEvent[] {
  const turned = (index: number | undefined) => (index === undefined ? undefined : samples - 1 - index);
  const last = events.length - 1;
  const turnedType = (type: string, at: number) => {
    if (at === 0) return 'FiberEnd';
    if (at === last) return 'ConnectorOtdr';
    return typeFromOtherEnd[type] ?? type;
  };
  const turn = (event: DetailedEvent, at: number): DetailedEvent => {
    const { sectionLength, Slope } = events[at + 1] ?? {}; // the section behind the event is now the one before it
    return {
      ...event,
      eventId: last - at + 1,
      distance: event.distance === undefined ? undefined : newKmOf(event.distance),
      sectionLength,
      Slope,
      EventType: turnedType(event.EventType ?? '', at),
      EndPrev: turned(event.StartNext),
      StartCurrent: turned(event.EndCurrent),
      EndCurrent: turned(event.StartCurrent),
      StartNext: turned(event.EndPrev),
      PeakPoint: turned(event.PeakPoint),
    };
  };
  return events.map(turn).reverse();
}
