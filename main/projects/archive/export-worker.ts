import { workerData } from 'node:worker_threads';
import type { ExportProgress } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { Store } from '../../store/store.ts';
import { refusal } from './archive-failure.ts';
import { sendFromWorker } from './archive-worker.ts';
import { archivedText, isTreeDocument, type TreeDocument } from './archived-document.ts';
import { findEntry, readEntry } from './read-zip.ts';
import { writeZip } from './write-zip.ts';

export interface ExportTask {
  /** Of the store. */
  folder: string;
  projectId: string;
  path: string;
}

/** A document as the archive has it. */
export interface Held {
  id: string;
  rev: string;
}

const EXPORT_BATCH_SIZE = 100;
const PROGRESS_BYTES = 16 * 1024 * 1024;

const report = (progress: ExportProgress) => sendFromWorker({ type: 'progress', progress });

async function exportTo({ folder, projectId, path }: ExportTask): Promise<Held[]> {
  const store = new Store<TreeDocument>(folder);
  try {
    const ids = await findDocuments(store, projectId);
    const held: Held[] = [];
    await writeZip(path, 'project', archiveText(store, ids, held));
    await verify(path);
    return held;
  } finally {
    store.close();
  }
}

/** The project first, then all that belongs to it. */
async function findDocuments(store: Store<TreeDocument>, projectId: string): Promise<string[]> {
  const root = await store.get(projectId);
  if (isRefused(root)) throw new Error(root.message);
  const ids = new Set([projectId]);
  for await (const slice of store.list([{ projectId }, { ancestors: { contains: projectId } }]))
    for (const { document } of slice) if (isTreeDocument(document)) ids.add(document._id);
  return [...ids];
}

/** Each document as it stands when its turn comes; what was removed meanwhile is left out. */
async function* archiveText(store: Store<TreeDocument>, ids: readonly string[], held: Held[]): AsyncGenerator<string> {
  const total = ids.length;
  report({ phase: 'loading', done: 0, total });
  yield '[';
  for (let at = 0; at < total; at += EXPORT_BATCH_SIZE) {
    const batch = ids.slice(at, at + EXPORT_BATCH_SIZE);
    for (const id of batch) {
      const document = await store.get(id, ['json', 'binary']);
      if (isRefused(document)) continue;
      yield `${held.length ? ',' : ''}${archivedText(document)}`;
      held.push({ id, rev: document._rev });
    }
    report({ phase: 'loading', done: at + batch.length, total });
  }
  yield ']';
}

/** Reads the archive back from the disk: whatever is removed later must be in it. */
async function verify(path: string): Promise<void> {
  const entry = await findEntry(path, 'project');
  if (!entry) throw refusal('The archive could not be read back.');
  let [done, told] = [0, 0];
  report({ phase: 'compressing', done, total: entry.size });
  for await (const chunk of readEntry(entry)) {
    done += chunk.length;
    if (done - told < PROGRESS_BYTES && done < entry.size) continue;
    report({ phase: 'compressing', done: (told = done), total: entry.size });
  }
}

sendFromWorker({ type: 'complete', answer: await exportTo(workerData as ExportTask) });
