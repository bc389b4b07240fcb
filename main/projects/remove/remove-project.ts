import { isRefused } from '#bridge/replies';
import { isNode, partsOf, type ProjectContext, type ProjectStore, type ProjectTransaction } from '../context.ts';
import { removeDocuments } from './remove-documents.ts';

export const deleteProject = (context: ProjectContext) =>
  async function (projectId: string): Promise<{ success: boolean; message: string }> {
    await removeProject(context, projectId);
    return { success: true, message: 'Project deleted successfully' };
  };

/**
 * Removes a project, or a folder, with everything below it, unless `mayGo` objects at the last moment. It leaves the
 * tree at once; a note keeps what is still to go, so that a removal that is cut short ends with the next start.
 */
export async function removeProject(
  { store, log }: ProjectContext,
  projectId: string,
  isAllowed: (transaction: ProjectTransaction) => boolean = () => true,
): Promise<boolean> {
  const root = await store.write((transaction) => {
    if (!isAllowed(transaction)) return undefined;
    const found = transaction.get(projectId);
    transaction.put({ type: 'removal', projectId });
    if (isNode(found)) transaction.remove(projectId); // never the settings, or a single result
    return found;
  });
  if (!root) return false;
  if (isRefused(root)) log.warn('[deleteProject] Root document not found (may already be deleted):', projectId);
  try {
    await removeBelow(store, projectId);
  } catch (error) {
    log.error('deleteProject - error during deletion:', error);
    throw error;
  }
  return true;
}

/** Ends the removals that were noted; also those of projects that were only partly brought in. */
export async function finishRemovals(store: ProjectStore): Promise<void> {
  const pending = await store.find({ where: { type: 'removal' } });
  for (const removal of pending) if ('projectId' in removal) await removeBelow(store, removal.projectId);
}

export async function removeBelow(store: ProjectStore, projectId: string): Promise<void> {
  // Until nothing is found: results may have come in while others were removed.
  for (;;) {
    const removals: { id: string }[] = [];
    for await (const slice of store.list(partsOf(projectId))) {
      for (const { document } of slice) {
        if (!('type' in document && document.type === 'removal')) removals.push({ id: document._id });
      }
    }
    if (!removals.length) break;
    await removeDocuments(store, removals, 'quick'); // what a power cut brings back goes at the next start
  }
  const notes = await store.find({ where: { type: 'removal', projectId } });
  await removeDocuments(
    store,
    notes.map(({ _id }) => ({ id: _id })),
    'quick', // never on the disk before the removals
  );
  await store.settle();
}
