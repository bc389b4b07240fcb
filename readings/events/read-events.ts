import { LINK_LOSS_SENTINEL, OtdrMeasurement, type EventRecord } from '#cdm';
import { endsFiber, resolveEventIconName } from './event-icon.ts';
import type { EventReading } from '../trace/trace.ts';

/** The events of a measured result without its slopes, which are stretches of fibre. */
export function readEvents(stored: readonly (EventRecord | null | undefined)[], kmPerUnit: number): EventReading[] {
  const events = stored.filter(
    (event) => event != null && (event.eventType ?? event.EventType ?? event.type) !== 'Slope',
  ) as EventRecord[];
  let unnumbered = 0;
  return events.map((event, index) => {
    const { lossDb, reflectanceDb } = OtdrMeasurement.normalizeEvent(event);
    const type = event.EventType || event.eventType || event.type || '';
    return {
      id: event.eventId,
      number: String(event.eventIndex ?? ++unnumbered),
      km: eventKm(event, kmPerUnit) ?? NaN,
      type,
      icon: resolveEventIconName(event, index, events.length),
      cable: cableOf(type),
      endsFiber: endsFiber(type),
      lossDb: measured(lossDb),
      lossFailed: isFailed(event.spliceLossThresholdPass, event.lossAlarmFailed),
      reflectanceDb: measured(reflectanceDb) || undefined, // 0 is none
      reflectanceFailed: isFailed(event.reflectanceThresholdPass, event.reflAlarmFailed),
      manual: event.isManualEvent === true,
      taggedFalse: event.isEventFalse === true,
      nature: String(event.EventNature ?? '').toUpperCase(),
    };
  });
}

/** From the start of the fibre. */
export function eventKm({ distanceM, distance }: EventRecord, kmPerUnit: number): number | undefined {
  const metres = measured(distanceM);
  if (metres !== undefined) return metres / 1000;
  const stored = measured(distance);
  return stored === undefined ? undefined : stored * kmPerUnit;
}

function cableOf(type: string): EventReading['cable'] {
  if (/launch[_ ]?cable|first_connect/i.test(type)) return 'launch';
  return /receive[_ ]?cable/i.test(type) ? 'receive' : undefined;
}

/** The instrument's verdict, or the alarm of the hollow-core analysis. */
export const isFailed = (verdict: unknown, alarm: unknown) => verdict === false || verdict === 'FAIL' || alarm === true;

/** Documents hold numbers, also as texts. */
function toNumber(value: unknown): number | undefined {
  const result = value == null ? NaN : parseFloat(String(value));
  return Number.isNaN(result) ? undefined : result;
}

const measured = (value: unknown) => (toNumber(value) === LINK_LOSS_SENTINEL ? undefined : toNumber(value));
