import { bisectLeft } from 'd3-array';
import { cdmFor, RvlnCdm, type CDM, traceColumns, type OtdrMeasurement } from '#cdm';
import { readEvents } from '../events/read-events.ts';
import { traceDirection, traceLabel } from './trace-label.ts';
import { noiseDb, type Trace } from './trace.ts';

/** The traces of all measured results, in the order of the document; combined results hold theirs in an inner test. */
export function readTraces(document: CDM): Trace[] {
  const view = cdmFor(document);
  const otdr = view instanceof RvlnCdm ? view.otdr() : view;
  return otdr?.measurements().map(readTrace) ?? [];
}

function readTrace(measurement: OtdrMeasurement): Trace {
  const { raw, startKm, wavelengthNm } = measurement;
  const { x, y } = traceColumns(raw);
  const kmPerUnit = isInMetres(x) ? 0.001 : 1;
  const direction = traceDirection(measurement);
  const noiseFloorDb = raw?.noiseFloor98_dB ?? undefined; // some documents hold null
  const km = kmPerUnit === 1 && startKm === 0 ? x : x.map((distance) => distance * kmPerUnit - startKm);
  const events = readEvents(measurement.events(), kmPerUnit);
  const hasLaunchFiber = events.some((event) => event.km < 0);
  const first = firstOfFiber(km, y, noiseDb(y, noiseFloorDb), hasLaunchFiber);
  return {
    label: traceLabel(wavelengthNm, direction),
    wavelengthNm: wavelengthNm === undefined ? undefined : Number(wavelengthNm),
    lossProfile: /bidi/i.test(direction),
    km: km.subarray(first),
    db: y.subarray(first),
    startKm,
    noiseFloorDb,
    events,
  };
}

/**
 * Some instruments record from before the pulse leaves them: noise that would mislead markers and fits. It ends where the
 * fibre starts, or the launch fibre before it.
 */
export function firstOfFiber(km: Float64Array, db: Float64Array, noise: number, hasLaunchFiber: boolean): number {
  const start = bisectLeft(km, 0);
  if (start === km.length) return 0;
  const afterNoise = db.subarray(0, start).findLastIndex((level) => level <= noise) + 1;
  return afterNoise && !hasLaunchFiber ? start : afterNoise;
}

/** No fibre is 10,000 km long: what spans more is in metres, whatever the document says. */
const isInMetres = (distances: Float64Array) => distances.length > 1 && distances.at(-1)! - distances[0]! >= 10000;
