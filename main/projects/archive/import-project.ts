import { randomUUID } from 'node:crypto';
import type { ImportProgress, ProjectDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { beginningOf } from '#kit/text/beginning-of';
import { MAX_NAME_LENGTH } from '../../work/make-showable.ts';
import type { ProjectContext, ProjectStore } from '../context.ts';
import { removeBelow } from '../remove/remove-project.ts';
import { archiveFailure } from './archive-failure.ts';
import { runWorker } from './archive-worker.ts';
import { draftOf } from './draft-of.ts';
import type { ArchivedProject } from './archive-tasks.ts';
import type { ImportTask } from './import-worker.ts';

interface ImportedProject {
  id: string;
  name: string;
}

/** Adds an archived project to the others, whole or not at all. */
export const importProject = ({ store, workers, push, log }: ProjectContext) =>
  async function (target: string, run?: string): Promise<ImportedProject | { error: string } | undefined> {
    if (!target) return undefined;
    const task: ImportTask = { folder: store.folder, path: target, projectId: randomUUID() };
    try {
      const script = new URL('./import-worker.ts', import.meta.url);
      const project = await runWorker<ImportProgress, ArchivedProject>(workers, script, task, (progress) =>
        push('importProjectProgress', { ...progress, run }),
      );
      const imported = await storeProject(store, project);
      log.info(`[Import] Project imported: ${imported.id}`);
      return imported;
    } catch (error) {
      log.error('[Import] Import failed:', error);
      // If the disk refuses this too, the next start removes what was stored.
      await removeBelow(store, task.projectId).catch((reason) => log.error('[Import] Parts were left:', reason));
      return { error: archiveFailure(error) };
    }
  };

/** Stores the project itself. From then on everyone sees it with all its parts. */
function storeProject(store: ProjectStore, project: ArchivedProject): Promise<ImportedProject> {
  return store.write((transaction) => {
    const projects = transaction.find<ProjectDocument>({ where: { type: 'project' } });
    const name = freeName(project.name, new Set(projects.map((other) => other.name?.toLowerCase())));
    const reply = transaction.put(draftOf({ ...project, name }));
    if (isRefused(reply)) throw new Error(reply.message);
    const notes = transaction.find({ where: { type: 'removal', projectId: project._id } });
    for (const note of notes) transaction.remove(note._id);
    return { id: reply.id, name };
  });
}

/** Adds a number to a name that another project has, in any letter case. */
function freeName(name: string, taken: ReadonlySet<string>): string {
  let candidate = name;
  for (let number = 2; taken.has(candidate?.toLowerCase()); number++) {
    const ending = ` (${number})`;
    candidate = beginningOf(name, MAX_NAME_LENGTH - ending.length) + ending;
  }
  return candidate;
}

/** Returns whether a document has or had this identifier. The store refuses to create another one with it. */
export async function idHasHistory(store: ProjectStore, id: string): Promise<boolean> {
  const document = await store.get(id);
  return !isRefused(document) || document.reason === 'deleted';
}
