import { inject, signal } from '@angular/core';
import type { ImportEntry, ImportFileStatus, ImportSummary } from '#bridge/db';
import { DatabaseBridgeService, listen } from '../bridge.ts';
import type { ActiveProject } from './active-project.ts';
import type { ProjectTree } from './project-tree.ts';
import type { ResultSelection } from './result-selection.ts';
import type { ChangesToShow } from './stored-changes.ts';

/** The import of many files, or the merge of many pairs, that is under way. */
export function runningImport(
  { reloadTree }: Pick<ProjectTree, 'reloadTree'>,
  { getActiveNode }: ActiveProject,
  { asOneChange }: ChangesToShow,
  { selectRows }: Pick<ResultSelection, 'selectRows'>,
) {
  const database = inject(DatabaseBridgeService);
  const progress = signal<ImportSummary | undefined>(undefined);
  let runs = 0;
  let cancelled = false;

  async function addMultipleFilesCancel(ids: readonly string[]) {
    if (ids.length) await asOneChange(() => database.bulkDeleteDocId(ids.map((id) => ({ _id: id }))));
  }

  /**
   * Imports below the active node and answers the final summary; nothing without a node, or when it was cancelled before
   * `files` were known. A cancelled import leaves nothing behind: what it had stored until it ended is removed. Of a
   * cancelled merge the pairs that are done are kept.
   */
  async function importMultipleResultFiles(
    files: readonly ImportEntry[] | Promise<readonly ImportEntry[]>,
    whenCancelled: 'remove' | 'keep' = 'remove',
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
    async function removeCancelled() {
      if (!cancelled || whenCancelled === 'keep') return;
      const ids = stored;
      stored = [];
      await addMultipleFilesCancel(ids);
    }
    try {
      return await asOneChange(async () => {
        const summary = await database.addMultipleResultFiles(node.projectId, node.id, entries, run);
        stored = summary.fileId.map(({ id }) => id);
        progress.set(summary);
        await removeCancelled();
        if (stored.length) selectRows([]); // the grid then selects its first row
        return summary;
      });
    } finally {
      stop();
      await removeCancelled(); // also when the user has cancelled while tree and rows followed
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
