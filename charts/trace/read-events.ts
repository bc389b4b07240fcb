import { endsFiber, resolveEventIconName, type EventKind } from '../event-icon.ts';
import type { TraceEvent } from './trace.ts';

/** What a chart reads of a stored event; both event lists of a document hold some of it. */
export interface StoredEvent extends EventKind {
  readonly eventId?: number;
  readonly eventIndex?: number;
  readonly name?: unknown;
  readonly distance?: unknown;
  readonly distanceM?: unknown;
  readonly spliceLossThresholdPass?: unknown;
  readonly reflectanceThresholdPass?: unknown;
  readonly lossAlarmFailed?: unknown;
  readonly reflAlarmFailed?: unknown;
  readonly isManualEvent?: boolean;
  readonly isEventFalse?: boolean;
}

/** The events of a measured result without its slopes, which are stretches of fibre. */
export function readEvents(stored: readonly (StoredEvent | null | undefined)[], kmPerUnit: number): TraceEvent[] {
  const events = stored.filter(
    (event) => event != null && (event.eventType ?? event.EventType ?? event.type) !== 'Slope',
  ) as StoredEvent[];
  let unnumbered = 0;
  return events.map((event, index) => {
    const type = String(event.EventType || event.eventType || event.type || '');
    return {
      id: event.eventId,
      number: String(event.eventIndex ?? ++unnumbered),
      km:
        number(event.distanceM) !== undefined
          ? number(event.distanceM)! / 1000
          : (number(event.distance) ?? NaN) * kmPerUnit,
      type,
      icon: resolveEventIconName(event, index, events.length),
      cable: cableOf(type || String(event.name ?? '')),
      endsFiber: endsFiber(type),
      lossDb: measured(event.lossdB ?? event.loss ?? event.Spliceloss),
      lossFailed: failed(event.spliceLossThresholdPass, event.lossAlarmFailed),
      reflectanceDb: measured(event.reflectancedB ?? event.ReflectionLoss) || undefined, // 0 is none
      reflectanceFailed: failed(event.reflectanceThresholdPass, event.reflAlarmFailed),
      manual: event.isManualEvent === true,
      taggedFalse: event.isEventFalse === true,
      nature: String(event.EventNature ?? '').toUpperCase(),
    };
  });
}

function cableOf(type: string): TraceEvent['cable'] {
  if (/launch[_ ]?cable|first_connect/i.test(type)) return 'launch';
  return /receive[_ ]?cable/i.test(type) ? 'receive' : undefined;
}

/** The instrument's verdict, or the alarm of the hollow-core analysis. */
const failed = (verdict: unknown, alarm: unknown) => verdict === false || verdict === 'FAIL' || alarm === true;

/** Documents hold numbers, also as texts. */
function number(value: unknown): number | undefined {
  const result = value == null ? NaN : parseFloat(String(value));
  return Number.isNaN(result) ? undefined : result;
}

const measured = (value: unknown) => (number(value) === -99999 ? undefined : number(value));
