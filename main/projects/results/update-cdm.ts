import { type CDM, makeCompact1_8Replacer } from '#cdm';
import type { WriteRecord } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { ancestorsOf, type ProjectContext } from '../context.ts';
import { jsonAttachment, storedParts } from './stored-parts.ts';

/** Replaces a result's document whole. The fields beside it, such as the user's own label, stay. */
export const updateCdmAttachment = ({ store, cache, log }: ProjectContext) =>
  async function (docId: string, cdm: CDM): Promise<WriteRecord> {
    const { json, derived } = storedParts(cdm, JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
    const { reply, ancestors } = await store.write((transaction) => {
      const result = transaction.get(docId);
      if (isRefused(result)) return { reply: result, ancestors: [] };
      const reply = transaction.put({ ...result, _attachments: { json: jsonAttachment(json) }, _derived: derived });
      return { reply, ancestors: ancestorsOf(result) };
    });
    if (isRefused(reply)) {
      log.error(`[Database] Error updating CDM attachment for doc ${docId}:`, reply);
      throw new Error(`The result could not be saved: ${reply.message}`);
    }
    log.info(`[Database] Updated CDM attachment for doc ${docId}`);
    for (const id of ancestors) cache.invalidate(id);
    return reply;
  };
