import type { CDM, ResultsGridRow } from '#cdm';

export interface LabelPairs {
  /** For each link that can be merged, the ids of the results of both ends. */
  pairs: readonly (readonly [aId: string, bId: string])[];
  /** The number of results that aren't Tier 1 MPO tests, or whose label doesn't end in "@A" or "@B". */
  invalid: number;
  /** The number of links with results of only one end. */
  noMatch: number;
  /** The number of links with several results of one end. */
  multMatch: number;
}

/** Pairs Tier 1 MPO results whose labels differ only in their ending, "@A" and "@B" in any case. */
export function labelPairs(results: readonly { row: ResultsGridRow; document?: CDM }[]): LabelPairs {
  const links = new Map<string, { A: string[]; B: string[] }>();
  let invalid = 0;
  for (const { row, document } of results) {
    const label = document?.tests.length === 1 ? document.tests[0].testLocations?.[0]?.label : undefined;
    const end = label?.match(/@([AB])$/i)?.[1]?.toUpperCase() as 'A' | 'B' | undefined;
    if (row.TestId !== 'tier1mpo' || !label || !end) {
      invalid++;
      continue;
    }
    const base = label.slice(0, -2);
    const link = links.get(base) ?? { A: [], B: [] };
    link[end].push(row.id);
    links.set(base, link);
  }

  const allLinks = [...links.values()];
  const complete = allLinks.filter(({ A, B }) => A.length && B.length);
  const pairs = complete.flatMap(({ A: [a, ...moreA], B: [b, ...moreB] }) =>
    a && b && !moreA.length && !moreB.length ? [[a, b] as const] : [],
  );
  return { pairs, invalid, noMatch: allLinks.length - complete.length, multMatch: complete.length - pairs.length };
}
