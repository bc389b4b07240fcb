import { type CDM, makeCompact1_8Replacer } from '#cdm';
import type { WriteRecord } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { ProjectContext } from '../context.ts';
import { replaceDocument } from './replace-document.ts';
import { storedParts } from './stored-parts.ts';

/** Stores a document that the user has edited, in its compact form. */
export const updateCdmAttachment = (context: ProjectContext) =>
  async function (docId: string, cdm: CDM): Promise<WriteRecord> {
    const parts = storedParts(cdm, JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
    const reply = await replaceDocument(context, docId, parts);
    if (isRefused(reply)) {
      context.log.error(`[Database] Error updating CDM attachment for doc ${docId}:`, reply);
      throw new Error(`The result could not be saved: ${reply.message}`);
    }
    context.log.info(`[Database] Updated CDM attachment for doc ${docId}`);
    return reply;
  };
