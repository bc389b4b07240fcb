import { createHash } from 'node:crypto';
import type { ArchivedDocument } from './archived-document.ts';

/**
 * Returns a function that gives archived documents new identifiers, since the old ones may be in use. It always
 * replaces an identifier by the same new one, so the tree stays as it was.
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
