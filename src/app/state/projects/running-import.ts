import { inject, signal } from '@angular/core';
import type { ImportEntry, ImportFileStatus, ImportSummary } from '#bridge/db';
import { DatabaseBridgeService, listen } from '../bridge.ts';
import type { ActiveProject } from './active-project.ts';
import type { ProjectTree } from './project-tree.ts';
import type { ResultTransfer } from './result-transfer.ts';

/** The import of many files, or the merge of many pairs, that is under way. */
export function runningImport(
  { reloadTree }: Pick<ProjectTree, 'reloadTree'>,
  { getActiveNode }: ActiveProject,
  { importFilesResultsUpdated }: Pick<ResultTransfer, 'importFilesResultsUpdated'>,
) {
  const database = inject(DatabaseBridgeService);
  const progress = signal<ImportSummary | undefined>(undefined);
  let runs = 0;
  let cancelled = false;

  async function addMultipleFilesCancel(ids: readonly string[]) {
    if (ids.length) await database.bulkDeleteDocId(ids.map((id) => ({ _id: id })));
  }

  async function finish(stored: readonly string[]): Promise<void> {
    const isRemoved = cancelled;
    try {
      if (cancelled) await addMultipleFilesCancel(stored);
    } finally {
      await importFilesResultsUpdated();
    }
    if (cancelled && !isRemoved) await finish(stored); // the user has cancelled while tree and rows were loaded
  }

  /**
   * Imports below the active node and answers the final summary; nothing without a node, or when it was cancelled before
   * `files` were known. A cancelled import leaves nothing behind: what it had stored until it ended is removed.
   */
  async function importMultipleResultFiles(
    files: readonly ImportEntry[] | Promise<readonly ImportEntry[]>,
  ): Promise<ImportSummary | undefined> {
    cancelled = false;
    progress.set(undefined);
    const entries = await files;
    if (!getActiveNode()) await reloadTree(); // files may be dropped before the projects are there
    const node = getActiveNode();
    if (!node || cancelled) return undefined;
    const run = `${Date.now()}-${++runs}`;
    // messages tell only what is new since the last one
    const status: ImportFileStatus[] = [];
    const fileId: { id: string }[] = [];
    const stop = listen('addMultipleResultFilesStatusMsg', (message) => {
      if (message.run !== run) return;
      status.push(...message.status);
      fileId.push(...message.fileId);
      progress.set({ ...message, status, fileId });
    });
    let stored: readonly string[] = [];
    try {
      const summary = await database.addMultipleResultFiles(node.projectId, node.id, entries, run);
      stored = summary.fileId.map(({ id }) => id);
      progress.set(summary);
      return summary;
    } finally {
      stop();
      await finish(stored);
    }
  }

  return {
    importMultipleResultFiles,
    /** Of the import that runs or ran last. */
    importProgress: progress.asReadonly(),
    /** `importMultipleResultFiles` answers once the file at hand is done. */
    addMultipleResultFilesCancel() {
      cancelled = true;
      return database.addMultipleResultFilesCancel();
    },
    addMultipleFilesCancel,
  };
}
