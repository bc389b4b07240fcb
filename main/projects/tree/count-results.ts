import type { FolderDocument } from '#bridge/db';
import type { Selector } from '../../store/selector.ts';
import { MAX_DATABASE_QUERY, type ProjectContext, type ProjectReading } from '../context.ts';

/** The project with all its results, then each folder with those directly in it. */
export const getProjectResultsCounts = ({ store, log }: ProjectContext) =>
  async function (projectId: string): Promise<{ id: string; count: number }[]> {
    const counts = await store.read((reading) => {
      const project = { id: projectId, count: getResultCount(reading, projectId, 'project', projectId) };
      const folders = findProjectFolders(reading, projectId);
      return [
        project,
        ...folders.map(({ _id }) => ({ id: _id, count: getResultCount(reading, projectId, 'folder', _id) })),
      ];
    });
    log.info('getProjectResultsCounts', counts);
    return counts;
  };

export function getResultCount(reading: ProjectReading, projectId: string, type: string, id: string): number {
  const where: Selector =
    type === 'project' ? { type: 'result', projectId: id } : { type: 'result', parent: id, projectId };
  return Math.min(reading.count(where), MAX_DATABASE_QUERY);
}

export const findProjectFolders = (reading: ProjectReading, projectId: string): FolderDocument[] =>
  reading.find<FolderDocument>({ where: { type: 'folder', projectId }, limit: MAX_DATABASE_QUERY });
