import {
  cdmFor,
  formatBiDiDirection,
  isLossProfileCdm,
  OtdrCdm,
  rebuiltTrace,
  resolveTraceIsKm,
  RvlnCdm,
  type CDM,
  type OtdrMeasurement,
} from '#cdm';
import { traceDirection } from '../trace/trace-label.ts';
import { measuredEvent, type MeasuredEvent } from './measured-event.ts';

/** One wavelength in one direction. */
export interface MeasuredColumn {
  readonly label: string;
  /** Its place among all measured results, by which charts know it. */
  readonly trace: number;
  /** The end of the link it was measured from, "A" or "B". */
  readonly from?: string;
  /** One of those that a loss profile was made from: no column of its own. */
  readonly isReference: boolean;
  readonly events: readonly MeasuredEvent[];
}

/** All measured results, in the order of the document. */
export function measuredColumns(document: CDM): MeasuredColumn[] {
  const view = cdmFor(document);
  const otdr = view instanceof RvlnCdm ? view.otdr() : view;
  const isProfile = isLossProfileCdm(document);
  return (otdr?.nodes ?? [])
    .flatMap((node, test) =>
      OtdrCdm.fromOtdrNode(document, node)
        .measurements()
        .map((measurement) => ({
          measurement,
          unit: node?.results?.data?.otdrResults?.distanceUnits,
          isReference: isProfile && document.tests[test]?.label !== 'loss profile',
        })),
    )
    .map(({ measurement, unit, isReference }, trace) => ({
      label: columnLabel(measurement, trace),
      trace,
      from: /^([AB])-?>[AB]$/.exec(traceDirection(measurement))?.[1],
      isReference,
      events: eventsOf(measurement, unit),
    }));
}

function columnLabel(measurement: OtdrMeasurement, trace: number): string {
  const direction = formatBiDiDirection(traceDirection(measurement));
  return `${measurement.wavelengthNm ?? `WL${trace + 1}`}nm ${direction}`.trimEnd();
}

function eventsOf(measurement: OtdrMeasurement, unit: string | undefined): MeasuredEvent[] {
  const { raw } = measurement;
  // Rebuilt traces are in kilometres; asking for their points would build them all.
  const kmPerUnit = raw?.[rebuiltTrace] || resolveTraceIsKm(unit, raw?.trace) ? 1 : 0.001;
  const records = measurement.events().filter(Boolean);
  return records.map((record, place) => measuredEvent(record, kmPerUnit, place, records.length));
}
