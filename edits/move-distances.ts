import type { CdmEvent, CDM, DetailedEvent, MeasuredResult } from '#cdm';
import { type Measurement, measurementsOf } from '#readings/measurements';
import { samplesOf } from '#readings/trace/read-traces';

/** Returns events of either list with distances that count from a point `shiftKm` further along the fibre. */
export function moveEvents<Event extends CdmEvent | DetailedEvent>(events: readonly Event[], shiftKm: number): Event[] {
  const records: readonly CdmEvent[] = events;
  const isInMetres = records.some(({ distance, distanceM }) => distance && distance === distanceM);
  const shiftM = shiftKm * 1000;
  const subtract = (value: number | undefined, shift: number) => (value === undefined ? undefined : value - shift);
  return events.map((event) => {
    const { distance, distanceM, reflPeakDistanceM }: CdmEvent = event;
    const moved: CdmEvent = {
      distance: subtract(distance, isInMetres ? shiftM : shiftKm),
      distanceM: subtract(distanceM, shiftM),
      reflPeakDistanceM: subtract(reflPeakDistanceM, shiftM),
    };
    return { ...event, ...moved };
  });
}

/** Changes a measured result so that all its distances count from a point `shiftKm` further along the fibre. */
export function moveDistances(document: CDM, measurement: Measurement, shiftKm: number): void {
  const { source, kmPerUnit } = measurement;
  const measured = source.raw;
  if (!measured) return;
  const samples = samplesOf(measurement);
  measured.trace = Array.from(samples.km, (km, i) => ({ x: (km - shiftKm) / kmPerUnit, y: samples.db[i]! }));
  dropPackedTrace(document, measured);
  if (measured.events) measured.events = moveEvents(measured.events, shiftKm);
  for (const event of measured.eventsDetailed ?? []) {
    if (event.distance !== undefined) event.distance -= shiftKm / kmPerUnit;
  }
}

/** Removes the packed copy of a trace. Otherwise its old distances would be back when the document is read again. */
function dropPackedTrace({ tests }: CDM, measured: MeasuredResult): void {
  delete measured.traceFromInstrument;
  for (const { type, results } of tests) {
    const otdrResults = type === 'OTDR' ? results.data.otdrResults : undefined;
    if (otdrResults?.measuredResults?.includes(measured))
      otdrResults.rawResults = otdrResults.rawResults?.filter(
        ({ wavelengthNm }) => wavelengthNm !== measured.wavelengthNm,
      );
  }
}

/** Index of refraction of the solid fibre in launch cables. */
const SOLID_CORE_INDEX = 1.46468;

/**
 * Hollow-core links are measured with the refractive index of their own fibre, so the solid launch cable looks longer
 * than it is. Subtracts the excess from all distances, and stores with the first test what was subtracted.
 */
export function applyLaunchCableCompensation(document: CDM, lengthKm: number, indexOfRefraction: number): CDM {
  if (!lengthKm) return document;
  const compensationFactor = SOLID_CORE_INDEX / indexOfRefraction - 1;
  const compensationDistanceKm = lengthKm * compensationFactor;
  for (const measurement of measurementsOf(document)) moveDistances(document, measurement, compensationDistanceKm);
  const launchCableCompensation = {
    applied: true,
    launchCableLengthKm: lengthKm,
    indexOfRefraction,
    compensationDistanceKm,
    compensationFactor,
    nScf: SOLID_CORE_INDEX,
    description: 'Compensates for HCF optical distance distortion when measured with SCF refractive index',
  };
  const test: object = document.tests[0];
  const metadata = { ...('metadata' in test && Object(test.metadata)), launchCableCompensation };
  Object.assign(test, { metadata });
  return document;
}
