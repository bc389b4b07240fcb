import { workerData } from 'node:worker_threads';
import type { ImportProgress } from '#bridge/db';
import { Store } from '../../store/store.ts';
import type { ProjectStore, ProjectStoreDocument } from '../context.ts';
import { refusal } from './archive-failure.ts';
import { sendFromWorker } from './archive-worker.ts';
import { type ArchivedDocument, draftOf, readArchived } from './archived-document.ts';
import { newIdentifiers } from './new-identifiers.ts';
import { findEntry, readEntry, type ZipEntry } from './read-zip.ts';
import { splitArray } from './split-array.ts';

export interface ImportTask {
  /** Of the store. */
  folder: string;
  path: string;
  /** The identifier that the project gets. */
  projectId: string;
}
/** The project itself, which the host writes last: until then nobody sees its parts. */
export type ArchivedProject = Extract<ArchivedDocument, { type: 'project' }>;

/** Documents written at once: the host waits that long when it wants to write too. */
const BATCH = 10;
const PROGRESS_DOCUMENTS = 100;
const PROGRESS_BYTES = 16 * 1024 * 1024;

const report = (progress: ImportProgress) => sendFromWorker({ type: 'progress', progress });

async function importFrom({ folder, path, projectId }: ImportTask): Promise<ArchivedProject> {
  const entry = await findEntry(path, 'project');
  if (!entry) throw refusal('No "project" entry found in the .lzp archive');
  const { root, total } = await survey(entry);
  const place = newIdentifiers(projectId, root._id);
  const store = new Store<ProjectStoreDocument>(folder);
  try {
    // Until the host removes this note the next start would remove whatever is there.
    await store.put({ type: 'removal', projectId });
    await storeBelow(store, entry, place, total);
    return place(root);
  } finally {
    store.close();
  }
}

/** Reads the whole archive once, before anything is stored: a damaged one changes nothing. */
async function survey(entry: ZipEntry) {
  let root: ArchivedProject | undefined;
  let [count, done, told] = [0, 0, 0];
  const total = entry.compressed;
  report({ phase: 'decompressing', done, total });
  const chunks = readEntry(entry, (bytes) => {
    done += bytes;
    if (done - told >= PROGRESS_BYTES || done === total) report({ phase: 'decompressing', done: (told = done), total });
  });
  for await (const text of splitArray(chunks)) {
    count++;
    const document = root ? undefined : readArchived(text);
    if (document?.type === 'project') root = document;
  }
  if (root?.type !== 'project') throw refusal('The archive holds no project.');
  report({ phase: 'counting', done: count, total: count });
  return { root, total: count };
}

async function storeBelow(
  store: ProjectStore,
  entry: ZipEntry,
  place: (document: ArchivedDocument) => ArchivedDocument,
  total: number,
): Promise<void> {
  let [done, told] = [0, 0];
  let batch: ArchivedDocument[] = [];
  report({ phase: 'importing', done, total });
  for await (const text of splitArray(readEntry(entry))) {
    const document = readArchived(text);
    if (document && document.type !== 'project') batch.push(place(document));
    if (++done < total && batch.length < BATCH) continue;
    const drafts = batch.map(draftOf);
    batch = [];
    await store.write((transaction) => {
      // A document that is listed twice is refused the second time.
      for (const draft of drafts) transaction.put(draft);
    }, 'quick');
    if (done - told >= PROGRESS_DOCUMENTS || done === total) report({ phase: 'importing', done: (told = done), total });
  }
}

sendFromWorker({ type: 'complete', answer: await importFrom(workerData as ImportTask) });
