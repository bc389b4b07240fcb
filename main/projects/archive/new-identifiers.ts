import { createHash } from 'node:crypto';
import type { ArchivedDocument } from './archived-document.ts';

/**
 * Gives archived documents new identifiers, the same for the same document: the old ones may still be in use here, or
 * marked as removed. All that points at them is changed alike, so the tree stays as it was.
 */
export const newIdentifiers = (projectId: string, oldProjectId: string) => {
  const renamed = (id: string) =>
    id === oldProjectId ? projectId : createHash('sha256').update(`${projectId}/${id}`).digest('hex').slice(0, 32);
  return <Document extends ArchivedDocument>(document: Document): Document => ({
    ...document,
    _id: renamed(document._id),
    id: renamed(document._id),
    projectId,
    parent: renamed(document.parent ?? oldProjectId),
    ancestors: (document.ancestors ?? []).map(renamed),
  });
};
