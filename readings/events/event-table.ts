import { isLossProfileCdm, type CDM } from '#cdm';
import { matchingEvent, type EventsFrom } from './matching-event.ts';
import { measuredColumns, type MeasuredColumn } from './measured-columns.ts';
import type { MeasuredEvent, MeasuredValue } from './measured-event.ts';

export type Quantity = 'loss' | 'reflectance' | 'slope' | 'attenuation' | 'cumulative';

/** One quantity in all columns. */
export interface EventLine {
  readonly quantity: Quantity;
  readonly values: readonly MeasuredValue[];
}

/** An event of the shown trace with what all wavelengths and directions measured there, or the fibre that ends there. */
export interface EventGroup {
  readonly event: MeasuredEvent;
  /** As above the trace; slopes have none. */
  readonly number: string;
  readonly isSection: boolean;
  /** Fibre or splice of a hollow core, told apart from others when its sections are shown. */
  readonly isHcf: boolean;
  readonly lines: readonly EventLine[];
}

export interface EventTable {
  /** The measured result whose events these are. */
  readonly trace: number;
  readonly columns: readonly MeasuredColumn[];
  readonly groups: readonly EventGroup[];
  readonly hasHcfSpan: boolean;
}

export interface EventTableOptions {
  readonly showCumulativeLoss: boolean;
  readonly showFiberSections: boolean;
}

/** The events of the trace at `trace` against all measured results. */
export function eventTable(document: CDM, trace: number, options: EventTableOptions): EventTable {
  const all = measuredColumns(document);
  const columns = all.filter(({ isReference }) => !isReference);
  const shown: EventsFrom = all[trace] ?? { events: [] };
  const { events } = shown;
  const [start, end] = [events.findIndex(isBoundary), events.findLastIndex(isBoundary)];
  // Loss profiles leave the fibre out of their cumulative losses, so that of the hollow core is added here.
  const addsFiber = isLossProfileCdm(document);
  const fiberDb = columns.map(() => 0);
  let unnumbered = 0;

  const groups = events.flatMap((event, place) => {
    const matches = columns.map((column) => matchingEvent(event, shown, column));
    const isInHcf = start < place && place <= end;
    if (isInHcf && addsFiber)
      matches.forEach((match, column) => (fiberDb[column]! += (match?.slope.value ?? 0) * (match?.sectionKm ?? 0)));

    const isSlope = event.type === 'Slope';
    const number = isSlope ? '' : String(event.record.eventIndex ?? ++unnumbered);
    const showsSections = isInHcf && options.showFiberSections;
    const groupOf = (isSection: boolean, quantities: readonly Quantity[]): EventGroup => ({
      event,
      number: isSection ? '' : number,
      isSection,
      isHcf: isSection || (showsSections && event.type === 'Splice'),
      lines: quantities.map((quantity) => ({
        quantity,
        values: matches.map((match, column) => valueOf(match, quantity, isSection, fiberDb[column]!)),
      })),
    });
    const cumulative: Quantity[] = options.showCumulativeLoss ? ['cumulative'] : [];
    return [
      ...(showsSections ? [groupOf(true, ['attenuation', ...cumulative])] : []),
      groupOf(false, ['loss', isSlope ? 'slope' : 'reflectance', ...cumulative]),
    ];
  });
  return { trace, columns, groups, hasHcfSpan: end > start };
}

const isBoundary = ({ isHcfBoundary }: MeasuredEvent) => isHcfBoundary;
const nothing: MeasuredValue = { failed: false };

function valueOf(
  event: MeasuredEvent | undefined,
  quantity: Quantity,
  isSection: boolean,
  fiberDb: number,
): MeasuredValue {
  if (!event) return nothing;
  switch (quantity) {
    case 'loss':
      return event.endsFiber ? nothing : event.loss;
    case 'reflectance':
      return event.reflectance;
    case 'slope':
    case 'attenuation':
      return event.slope;
    case 'cumulative': {
      if (event.cumulativeDb === undefined) return nothing;
      const ownDb = isSection ? (event.loss.value ?? 0) : 0; // a section ends before the event
      return { value: event.cumulativeDb + fiberDb - ownDb, failed: false };
    }
  }
}
