import type { CDM } from '#cdm';
import { isRefused } from '#bridge/replies';
import { otdrDocument } from '#test/builders/otdr-document';
import { tier1Document } from '#test/builders/tier1-documents';
import type { Projects } from '../../../main/projects/database.ts';
import { jsonAttachment, storedParts } from '../../../main/projects/results/stored-parts.ts';

const RESULTS_PER_WRITE = 500;

const testTime = '2026-03-01T08:00:00.000Z';
const kinds = [
  { large: otdrDocument({ samples: 15_500, testTime }), small: otdrDocument({ samples: 100, testTime }) },
  { large: tier1Document({ testTime }), small: tier1Document({ testTime }) },
].map(({ large, small }) => ({ large: copyWithTime(large), small: copyWithTime(small) }));

/**
 * Stores results of two test types in a new project, each with a label and a time of its own. The first is the oldest.
 * Only the newest `fullSize` results are as large as real ones: more of those would only fill the disk.
 */
export async function storeManyResults({ members, context }: Projects, name: string, results: number, fullSize = 100) {
  const project = await members.createProject(name, {});
  if (isRefused(project)) throw new Error(project.message);
  const place = { projectId: project.id, parent: project.id, ancestors: [project.id] };
  for (let begin = 0; begin < results; begin += RESULTS_PER_WRITE)
    await context.store.write((transaction) => {
      for (let index = begin; index < Math.min(begin + RESULTS_PER_WRITE, results); index++) {
        const kind = kinds[index % kinds.length]!;
        const location = `${name} ${index}`;
        const copy = (index < results - fullSize ? kind.small : kind.large)(index);
        transaction.put({ type: 'result', name: `${location}.json`, location, ...place, ...copy });
      }
    }, 'quick');
}

/** Returns a function that copies a document with another time. The parts to store are computed once for all copies. */
function copyWithTime(cdm: CDM) {
  const { json, derived } = storedParts(cdm);
  const text = new TextDecoder().decode(json);
  const [{ type }] = cdm.tests;
  return function copyAt(minute: number) {
    const time = new Date(Date.parse(testTime) + minute * 60_000).toISOString();
    const data = new TextEncoder().encode(text.replaceAll(testTime, time));
    return {
      measType: type,
      testTime: time,
      _attachments: { json: jsonAttachment(data) },
      _derived: derived.replaceAll(testTime, time),
    };
  };
}
