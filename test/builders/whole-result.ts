import type { MeasuredResult, OtdrTest } from '#cdm';
import { OtdrMeasurement } from '#cdm';

/** Returns the measured results of a test with whole traces, whose distances count from the start of the fibre. */
export function wholeResults({ configuration, results }: OtdrTest): MeasuredResult[] {
  return (results.data.otdrResults?.measuredResults ?? []).map((result) => {
    const { startKm } = new OtdrMeasurement(configuration?.otdrSettings, result);
    const trace = result.trace?.map(({ x, y }) => ({ x: x - startKm, y }));
    return JSON.parse(JSON.stringify({ ...result, trace, traceFromInstrument: undefined }));
  });
}
