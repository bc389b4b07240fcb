import type { CDM } from '../document.ts';
import { anyTestsOf } from '../results/any-tests.ts';
import type { MeasuredResult, TraceSample } from '../results/otdr.ts';

/** No fibre is 10,000 km long: a trace that spans as much counts metres. */
export const KM_EXTENT_FALLBACK = 10000;

const kilometres = new Set(['km', 'kilometer', 'kilometre', 'kilometers', 'kilometres']);
const metres = new Set(['m', 'meter', 'metre', 'meters', 'metres']);

export function isKmUnit(unit: unknown): boolean | undefined {
  if (typeof unit !== 'string') return undefined;
  const word = unit.trim().toLowerCase();
  return kilometres.has(word) || (metres.has(word) ? false : undefined);
}

export function traceExtentIsKm(trace: readonly TraceSample[] | undefined): boolean {
  if (!Array.isArray(trace) || trace.length < 2) return false;
  return trace[trace.length - 1].x - trace[0].x < KM_EXTENT_FALLBACK;
}

/** The trace itself decides where it can: what a document declares may be out of date. */
export const resolveTraceIsKm = (declaredUnit: unknown, trace: readonly TraceSample[] | undefined): boolean =>
  Array.isArray(trace) && trace.length > 1 ? traceExtentIsKm(trace) : (isKmUnit(declaredUnit) ?? false);

/** The unit that the test holding this very measured result declares. */
export function getDistanceUnitsForResult(cdm: CDM | undefined, result: MeasuredResult): string | undefined {
  const holder = anyTestsOf(cdm).find(
    (test) =>
      test?.measuredResults?.includes(result) || test?.results?.data?.otdrResults?.measuredResults?.includes(result),
  );
  return holder?.results?.data?.otdrResults?.distanceUnits;
}
