import { Store } from '../../store/store.ts';
import { release } from '../../work/release.ts';
import { findEntry } from '../../files/zip/read-zip.ts';
import { MAX_DATABASE_QUERY, type ProjectStoreDocument } from '../context.ts';
import { isTooDeep } from '../tree/project-tree.ts';
import type { ArchivedProject } from './archive-tasks.ts';
import { contentsOf } from './archived-document.ts';
import { answerTask, type ForEach, progressOf } from './archive-worker.ts';
import { newIdentifiers } from './new-identifiers.ts';
import { checkArchive, readPortions, sizeOf } from './read-archive.ts';

export interface ImportTask {
  /** Of the store. */
  folder: string;
  path: string;
  /** The identifier that the project gets. */
  projectId: string;
}

async function importFrom({ folder, path, projectId }: ImportTask, forEach: ForEach): Promise<ArchivedProject> {
  const entry = await findEntry(path, 'project');
  if (!entry) throw new Error('No "project" entry found in the .lzp archive');
  // The whole archive once, before anything is stored: a damaged one changes nothing.
  const { root, count } = await checkArchive(entry, forEach, progressOf('decompressing', entry.compressed));
  progressOf('counting', count)(count);

  const store = new Store<ProjectStoreDocument>(folder);
  try {
    // Until the host removes this note the next start would remove whatever is there.
    await store.put({ type: 'removal', projectId });
    const add = progressOf('importing', count);
    const parents = new Map<string, string>();
    const portions = forEach(
      readPortions(entry),
      (run, portion) => run('draftDocuments', portion, projectId, root._id),
      sizeOf,
    );
    for await (const { drafts, count } of portions) {
      await store.write((transaction) => {
        // A document that is listed twice is refused the second time.
        for (const draft of drafts) transaction.put(draft);
      }, 'quick');
      release(...drafts.flatMap(contentsOf));
      for (const draft of drafts) if (draft.type === 'folder' && draft._id) parents.set(draft._id, draft.parent);
      if (parents.size > MAX_DATABASE_QUERY) throw new Error('The archive holds more than 30,000 folders.');
      add(count);
    }
    if (isTooDeep(parents)) throw new Error('The folders in the archive are nested too deeply.');
    return newIdentifiers(projectId, root._id)(root);
  } finally {
    store.close();
  }
}

await answerTask(importFrom);
