import type { FolderDocument } from '#bridge/db';
import type { Selector } from '../../store/selector.ts';
import { MAX_DATABASE_QUERY, type ProjectContext, type ProjectTransaction } from '../context.ts';

/** The project with all its results, then each folder with those directly in it. */
export const getProjectResultsCounts = ({ store, log }: ProjectContext) =>
  async function (projectId: string): Promise<{ id: string; count: number }[]> {
    const counts = await store.read((transaction) => {
      const project = { id: projectId, count: getResultCount(transaction, projectId, 'project', projectId) };
      const folders = findProjectFolders(transaction, projectId);
      return [
        project,
        ...folders.map(({ _id }) => ({ id: _id, count: getResultCount(transaction, projectId, 'folder', _id) })),
      ];
    });
    log.info('getProjectResultsCounts', counts);
    return counts;
  };

export function getResultCount(transaction: ProjectTransaction, projectId: string, type: string, id: string): number {
  const where: Selector =
    type === 'project' ? { type: 'result', projectId: id } : { type: 'result', parent: id, projectId };
  return Math.min(transaction.count(where), MAX_DATABASE_QUERY);
}

export const findProjectFolders = (transaction: ProjectTransaction, projectId: string): FolderDocument[] =>
  transaction.find<FolderDocument>({ where: { type: 'folder', projectId }, limit: MAX_DATABASE_QUERY });
