import { convertLength, type CDM } from '#cdm';

/** A Tier 1 document with `length_m` beside its `length`, which may be in any unit; other documents as they are. */
export function withLengthInMetres(cdm: CDM): CDM {
  const [test, ...others] = cdm.tests ?? [];
  if (test?.type !== 'tier1' && test?.type !== 'tier1mpo') return cdm;
  const { length } = test.results?.data ?? {};
  if (typeof length !== 'number') return cdm;
  const length_m = metres(length, test.configuration?.lengthUnit);
  if (length_m === undefined) return cdm;
  const results = { ...test.results, data: { ...test.results.data, length_m } };
  return { ...cdm, tests: [{ ...test, results } as typeof test, ...others] };
}

function metres(length: number, unit: string | undefined): number | undefined {
  if (!unit) return length;
  try {
    return convertLength(length, unit, 'm');
  } catch {
    return undefined;
  }
}
