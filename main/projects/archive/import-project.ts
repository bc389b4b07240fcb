import { randomUUID } from 'node:crypto';
import type { ImportProgress } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import type { ProjectContext, ProjectStore } from '../context.ts';
import { removeBelow } from '../remove/remove-project.ts';
import { archiveFailure } from './archive-failure.ts';
import { runWorker } from './archive-worker.ts';
import type { ImportedProject, ImportTask } from './import-worker.ts';

/** Brings an archived project back beside all others, whole or not at all. */
export const importProject = ({ store, workers, push, log }: ProjectContext) =>
  async function (target: string): Promise<ImportedProject | { error: string } | undefined> {
    if (!target) return undefined;
    const task: ImportTask = { folder: store.folder, path: target, projectId: randomUUID() };
    try {
      const script = new URL('./import-worker.ts', import.meta.url);
      const imported = await runWorker<ImportProgress, ImportedProject>(workers, script, task, (progress) =>
        push('importProjectProgress', progress),
      );
      log.info(`[Import] Project imported: ${imported.id}`);
      return imported;
    } catch (error) {
      log.error('[Import] Import failed:', error);
      // Where the disk refuses this too, the next start removes what is left.
      await removeBelow(store, task.projectId).catch((reason) => log.error('[Import] Parts were left:', reason));
      return { error: archiveFailure(error) };
    }
  };

/** A document, or the marker of a removed one, holds this identifier: a new document under it would be refused. */
export async function idHasHistory(store: ProjectStore, id: string): Promise<boolean> {
  const document = await store.get(id);
  return !isRefused(document) || document.reason === 'deleted';
}
