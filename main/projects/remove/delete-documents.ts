import type { DocumentReference, ErrorRecord, WriteRecord, WriteReply } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { ancestorsOf, isNode, isResult, type ProjectContext, type ProjectTransaction } from '../context.ts';
import { removeDocuments } from './remove-documents.ts';

/** Removes one document as it stands now. A project or folder takes its folders along; results below it stay. */
export const deleteDocId = ({ store, cache, log }: ProjectContext) =>
  async function (id: string, rev: string): Promise<WriteRecord | string> {
    const { reply, found } = await store.write((transaction) => {
      const found = transaction.get(id);
      const reply = transaction.remove(id);
      if (isNode(found)) removeFolders(transaction, found.projectId, id);
      return { reply, found };
    });
    if (isRefused(reply)) {
      log.error('Received Error deleteDocId: ', id, rev, reply);
      return `id: ${id} rev: ${rev} error ${reply.message}`;
    }
    if (isResult(found)) for (const ancestor of ancestorsOf(found)) cache.invalidate(ancestor);
    return reply;
  };

/** Removes documents as they stand now, whatever revisions are given; those that are gone already are left out. */
export const bulkDeleteDocId = ({ store, cache, log }: ProjectContext) =>
  async function (docs: readonly DocumentReference[]): Promise<WriteReply[] | ErrorRecord> {
    const replies = await removeDocuments(
      store,
      docs.map(({ _id, id }) => ({ id: _id ?? id ?? '' })),
    ).catch((error) => {
      cache.clear(); // some may be gone
      throw error;
    });
    const missing = replies.filter(isRefused);
    if (missing.length) log.warn('[bulkDeleteDocId] Could not fetch doc for deletion:', missing);
    const removed = replies.filter((reply) => !isRefused(reply));
    if (removed.length) {
      cache.clear();
      log.info('[Cache] Cleared entire cache after bulk delete');
    }
    return removed;
  };

function removeFolders(transaction: ProjectTransaction, projectId: string, id: string): void {
  const below = transaction.find({ where: { type: 'folder', projectId, ancestors: { contains: id } } });
  for (const folder of below) transaction.remove(folder._id);
}
