import { cdmFor, RvlnCdm, type CDM, type OtdrMeasurement, type TraceSample } from '#cdm';
import { readEvents } from './read-events.ts';
import { traceLabel } from './trace-label.ts';
import type { Trace } from './trace.ts';

/** The traces of all measured results, in the order of the document; combined results hold theirs in an inner test. */
export function readTraces(document: CDM): Trace[] {
  const view = cdmFor(document);
  const otdr = view instanceof RvlnCdm ? view.otdr() : view;
  return otdr?.measurements().map(readTrace) ?? [];
}

function readTrace(measurement: OtdrMeasurement): Trace {
  const { raw, settings, startKm, wavelengthNm } = measurement;
  const samples = raw?.trace ?? [];
  const kmPerUnit = isInMetres(samples) ? 0.001 : 1;
  const direction = raw?.direction ?? settings?.fiber?.testDirection;
  const km = new Float64Array(samples.length);
  const db = new Float64Array(samples.length);
  for (let i = 0; i < samples.length; i++) {
    km[i] = Number(samples[i]!.x) * kmPerUnit - startKm; // some documents hold texts
    db[i] = Number(samples[i]!.y);
  }
  return {
    label: traceLabel(wavelengthNm, direction),
    wavelengthNm: wavelengthNm === undefined ? undefined : Number(wavelengthNm),
    lossProfile: /bidi/i.test(direction ?? ''),
    km,
    db,
    startKm,
    noiseFloorDb: raw?.noiseFloor98_dB,
    events: readEvents(measurement.events(), kmPerUnit),
  };
}

/** No fibre is 10,000 km long: what spans more is in metres, whatever the document says. */
const isInMetres = (samples: readonly TraceSample[]) =>
  samples.length > 1 && Number(samples.at(-1)!.x) - Number(samples[0]!.x) >= 10000;
