import type { CDM, CdmTest, OtdrNode } from '#cdm';

/**
 * Returns the OTDR parts of a document: its OTDR tests, and those inside combined tests. Documents are normalised
 * before they are checked, so anything may be missing here.
 */
export function otdrNodes(cdm: CDM): OtdrNode[] {
  const tests: readonly (CdmTest | null)[] = Array.isArray(cdm.tests) ? cdm.tests : [];
  return tests.flatMap((test) => {
    if (test?.type === 'OTDR') return [test];
    const nested = test?.type === 'ravlin' ? test.results?.data?.ravlSeqTests?.OTDR : undefined;
    return nested ? [nested] : [];
  });
}
