import type { CDM } from '#cdm';
import type { ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { ProjectContext } from '../main/projects/context.ts';
import { jsonAttachment, storedParts } from '../main/projects/results/stored-parts.ts';

export interface ResultToStore {
  cdm: CDM;
  /** The project and the folders above the result, from the project down. */
  ancestors: readonly string[];
  fields?: Partial<ResultDocument>;
  source?: Uint8Array;
}

/** Stores results in one transaction, in the form in which an import stores them. Returns their ids. */
export function storeResults({ store }: ProjectContext, results: readonly ResultToStore[]): Promise<string[]> {
  return store.write((transaction) =>
    results.map(({ cdm, ancestors, fields, source }) => {
      const { json, derived } = storedParts(cdm);
      const [test] = cdm.tests;
      const reply = transaction.put({
        type: 'result',
        name: `${test.label}.json`,
        measType: test.type,
        testTime: test.results.testTime,
        projectId: ancestors[0] ?? '',
        parent: ancestors.at(-1) ?? '',
        ancestors,
        ...fields,
        _attachments: {
          json: jsonAttachment(json),
          ...(source && { binary: { content_type: 'application/octet-stream', data: source } }),
        },
        _derived: derived,
      });
      if (isRefused(reply)) throw new Error(reply.message);
      return reply.id;
    }),
  );
}
