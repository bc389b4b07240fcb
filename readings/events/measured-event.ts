import { HCF_BOUNDARY_NATURES, LINK_LOSS_SENTINEL, OtdrMeasurement, type EventRecord } from '#cdm';
import { endsFiber, normalizeEventTypeName, resolveEventIconName } from './event-icon.ts';
import { eventKm, isFailed } from './read-events.ts';

/** A value of one event in one measurement. */
export interface MeasuredValue {
  /** dB, or dB/km for a slope. */
  readonly value?: number;
  readonly failed: boolean;
}

/** An event of one measurement as the table reads it. */
export interface MeasuredEvent {
  readonly record: EventRecord;
  /** What it is, whatever the document's spelling; also the stem of its icon, which is inferred where nothing tells. */
  readonly type: string;
  readonly icon: string;
  readonly km?: number;
  /** Length of the fibre that ends here. */
  readonly sectionKm: number;
  readonly loss: MeasuredValue;
  readonly reflectance: MeasuredValue;
  readonly slope: MeasuredValue;
  /** From the start of the fibre, this event included. */
  readonly cumulativeDb?: number;
  readonly endsFiber: boolean;
  /** Here ordinary fibre meets a hollow core. */
  readonly isHcfBoundary: boolean;
}

export function measuredEvent(
  record: EventRecord,
  kmPerUnit: number,
  place: number,
  eventCount: number,
): MeasuredEvent {
  const { lossDb, reflectanceDb, slopeDbKm } = OtdrMeasurement.normalizeEvent(record);
  const ends = endsFiber(record.EventType ?? record.eventType ?? record.type ?? '');
  const slope = measured(slopeDbKm);
  return {
    record,
    type: normalizeEventTypeName(record.eventType ?? record.EventType ?? record.type),
    icon: resolveEventIconName(record, place, eventCount),
    km: eventKm(record, kmPerUnit),
    sectionKm: sectionKm(record, kmPerUnit),
    loss: { value: measured(lossDb), failed: fails(record.spliceLossThresholdPass, record.lossAlarmFailed) },
    reflectance: {
      value: measured(reflectanceDb) || undefined, // 0 is none
      failed: fails(record.reflectanceThresholdPass, record.reflAlarmFailed),
    },
    slope: {
      value: slope === undefined ? undefined : Math.abs(slope),
      failed: fails(record.slopeThresholdPass, record.slopeAlarmFailed),
    },
    cumulativeDb: ends ? undefined : measured(record.Totalloss ?? record.cumulativeLossdB) || undefined,
    endsFiber: ends,
    isHcfBoundary: HCF_BOUNDARY_NATURES.has(record.EventNature),
  };
}

function sectionKm({ sectionLengthM, sectionLength }: EventRecord, kmPerUnit: number): number {
  const metres = measured(sectionLengthM);
  return metres === undefined ? (measured(sectionLength) ?? 0) * kmPerUnit : metres / 1000;
}

/** What was never judged can't fail. */
const fails = (verdict: unknown, alarm: unknown) => verdict !== 'UNKNOWN' && isFailed(verdict, alarm);

const measured = (value: unknown) =>
  typeof value === 'number' && !Number.isNaN(value) && value !== LINK_LOSS_SENTINEL ? value : undefined;
