import type { CDM, MeasuredResult, OtdrNode, TraceSample } from '#cdm';
import { readEvents, type StoredEvent } from './read-events.ts';
import { traceLabel } from './trace-label.ts';
import type { Trace } from './trace.ts';

/** The traces of all measured results of a document, in its order; combined results hold theirs in an inner test. */
export function readTraces({ tests }: CDM): Trace[] {
  return tests.flatMap((test) => {
    const node: OtdrNode | undefined =
      test.type === 'OTDR' ? test : test.type === 'ravlin' ? test.results.data.ravlSeqTests?.OTDR : undefined;
    return (node?.results?.data?.otdrResults?.measuredResults ?? []).map((result) => readTrace(result, node!));
  });
}

function readTrace(result: MeasuredResult, node: OtdrNode): Trace {
  const samples = result.trace ?? [];
  const kmPerUnit = isInMetres(samples) ? 0.001 : 1;
  const startKm = 0;
  const direction = result.direction ?? node.configuration?.otdrSettings?.fiber?.testDirection;
  const wavelengthNm = result.wavelengthNm ?? result.wavelength;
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
    noiseFloorDb: result.noiseFloor98_dB,
    events: readEvents((result.eventsDetailed ?? result.events ?? []) as readonly StoredEvent[], kmPerUnit),
  };
}

/** No fibre is 10,000 km long: what spans more is in metres, whatever the document says. */
const isInMetres = (samples: readonly TraceSample[]) =>
  samples.length > 1 && Number(samples.at(-1)!.x) - Number(samples[0]!.x) >= 10000;
