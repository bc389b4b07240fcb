import { type CDM, makeCompact1_8Replacer } from '#cdm';
import type { WriteReply } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { ProjectContext } from '../context.ts';
import { replaceDocument } from './replace-document.ts';
import { storedParts } from './stored-parts.ts';

/** Stores a document that the user has corrected, in its compact form. */
export const updateCdmAttachment = (context: ProjectContext) =>
  async function (docId: string, cdm: CDM, rev: string): Promise<WriteReply> {
    const parts = storedParts(cdm, JSON.stringify(cdm, makeCompact1_8Replacer(cdm)));
    const reply = await replaceDocument(context, { _id: docId, _rev: rev, corrected: true }, parts);
    if (isRefused(reply)) context.log.warn(`[Database] The document of ${docId} was not replaced:`, reply);
    else context.log.info(`[Database] Updated CDM attachment for doc ${docId}`);
    return reply;
  };
