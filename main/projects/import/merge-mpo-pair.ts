import type { CDM } from '#cdm';
import type { ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { ProjectContext } from '../context.ts';
import { freeTime } from './change-time.ts';
import { checkForDuplicate } from './check-for-duplicate.ts';
import { type Preparation, prepareResult } from './prepare-result.ts';

interface Half {
  result: ResultDocument;
  cdm: CDM;
}

/** Merges the results of both ends of an MPO link: the test of the B result becomes the second one of the A result. */
export async function mergeMpoPair(
  { store }: Pick<ProjectContext, 'store'>,
  projectId: string,
  [aId, bId]: readonly [string, string],
): Promise<Preparation> {
  const a = await readHalf(aId);
  const b = await readHalf(bId);
  if (!a || !b) return refusal('Only two stored Tier 1 MPO results of one test each can be merged');
  const cdm = mergedDocument(a.cdm, b.cdm);
  const [test] = cdm.tests;
  const { testTime } = test.results;
  test.results.testTime = await store.read((transaction) => {
    const isTaken = (time: string) =>
      checkForDuplicate(transaction, {
        projectId,
        measType: test.type,
        serialNo: cdm.assetInfo.uniqueId,
        testTime: time,
      }).length > 0;
    return freeTime(testTime, isTaken);
  });

  const prepared = prepareResult({ name: a.result.name, content: cdm });
  if (prepared.ok) {
    // The user may have corrected these in the A result.
    const { location, site, operator } = a.result;
    Object.assign(prepared.result.fields, { location: sharedLabel(location), site, operator });
  }
  return prepared;

  async function readHalf(id: string): Promise<Half | undefined> {
    const result = await store.get<ResultDocument>(id, ['json']);
    const json = isRefused(result) ? undefined : result._attachments?.['json']?.data;
    if (isRefused(result) || !json) return undefined;
    const stored: CDM = JSON.parse(new TextDecoder().decode(json));
    return stored.tests.length === 1 && stored.tests[0].type === 'tier1mpo' ? { result, cdm: stored } : undefined;
  }
}

/** The merged result gets the label that both ends share: that of end A without its "@a". */
function mergedDocument(a: CDM, b: CDM): CDM {
  const [first] = structuredClone(a.tests);
  const [location, ...others] = first.testLocations ?? [];
  if (location) first.testLocations = [{ ...location, label: sharedLabel(location.label) }, ...others];
  return { ...a, tests: [first, b.tests[0]] };
}

const sharedLabel = (label: string | undefined) => label?.replace(/@a$/i, '');

const refusal = (message: string): Preparation => ({ ok: false, reason: 'damaged', message });
