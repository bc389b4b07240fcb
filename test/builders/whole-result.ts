import type { MeasuredResult, OtdrTest } from '#cdm';
import { OtdrMeasurement } from '#cdm';

/** The measured results of a test as they are stored where nothing rebuilds them: traces whole, from the fibre's start. */
export function wholeResults({ configuration, results }: OtdrTest): MeasuredResult[] {
  return (results.data.otdrResults?.measuredResults ?? []).map((result) => {
    const { startKm } = new OtdrMeasurement(configuration?.otdrSettings, result);
    const trace = result.trace?.map(({ x, y }) => ({ x: x - startKm, y }));
    return JSON.parse(JSON.stringify({ ...result, trace, traceFromInstrument: undefined }));
  });
}
