import type { KeyEvent, KeyEvents } from './blocks.ts';
import { metresOf } from './distance.ts';
import type { Measurement } from './record.ts';

/** Over a shorter section the slope says little of the fibre. */
const shortestSlopeM = 400;

/** The stored events of a trace, in order of distance, with their place among its samples. */
export function storedEvents(measurement: Measurement, keyEvents: KeyEvents) {
  const { fixed, grid, samples } = measurement;
  const last = samples.levels.length - 1;
  const launch = measurement.general?.launchFiber ?? 0;
  const sampleAt = (time: number) => Math.min(Math.max(Math.round((time - grid.start) / grid.spacing), 0), last);

  const inOrder = keyEvents.events.toSorted((a, b) => a.position - b.position);
  const windows = inOrder.map((event) => {
    const [, start = 0, end = 0, , peak = 0] = event.markers;
    // Version 1 has no markers, and some instruments leave them at 0: then the event is as long as its pulse.
    const marked = end > start;
    const pulse = (fixed.pulsesNs[0] ?? 0) * 10;
    return {
      start: sampleAt(marked ? start : event.position),
      end: sampleAt(marked ? end : event.position + pulse),
      peak: sampleAt(marked ? peak : event.position),
    };
  });

  let previousM = metresOf(-launch, fixed);
  let cumulativeLossdB = 0;
  return inOrder.map((event, i) => {
    const distanceM = metresOf(event.position - launch, fixed);
    const sectionLengthM = round(distanceM - previousM);
    previousM = distanceM;
    const eventType = eventTypeOf(event, i);
    const eventComment =
      event.comment || measurement.landmarks?.find(({ eventNumber }) => eventNumber === event.number)?.comment;
    const hasLoss = eventType !== 'First Connector' && eventType !== 'Fiber End';
    cumulativeLossdB = round(
      cumulativeLossdB + (event.slopeDbKm * sectionLengthM) / 1000 + (hasLoss ? event.lossDb : 0),
    );
    return {
      id: i + 1,
      idQmv: event.number,
      eventType,
      distanceM,
      sectionLengthM,
      // Readers take `Spliceloss` of the working table from the second, which holds the same loss.
      ...(hasLoss && { lossdB: event.lossDb, sectionLossdB: event.lossDb }),
      ...(event.reflectanceDb !== 0 && { reflectancedB: event.reflectanceDb }),
      ...(sectionLengthM >= shortestSlopeM && { slopedBkm: event.slopeDbKm }),
      cumulativeLossdB,
      groupNumber: -1,
      reflSaturated: event.code.startsWith('2'),
      isManualEvent: event.code[1] === 'A',
      eventTestStatus: 'none',
      ...(eventComment && { eventComment }),
      lzData: {
        lossdB: event.lossDb,
        cumulativeLossdB,
        slopedBkm: event.slopeDbKm,
        endPrev: windows[i - 1]?.end ?? 0,
        startCurrent: windows[i]!.start,
        endCurrent: windows[i]!.end,
        startNext: windows[i + 1]?.start ?? last,
        peakPoint: windows[i]!.peak,
        typeOfMeasurement: 0,
        measurementMethodSlope: 0,
        measurementMethodRef: 0,
      },
    };
  });
}

function eventTypeOf({ code, position, reflectanceDb }: KeyEvent, index: number) {
  if ('EDO'.includes(code[1] ?? '-')) return 'Fiber End';
  const reflective = code.startsWith('1') || code.startsWith('2') || (!code.startsWith('0') && reflectanceDb !== 0);
  if (!reflective) return 'Splice';
  return index === 0 && position <= 0 ? 'First Connector' : 'Reflection';
}

const round = (value: number) => Math.round(value * 1000) / 1000;
