import { inject, signal } from '@angular/core';
import type { ImportEntry, ImportFileStatus, ImportSummary, ProjectTreeNode } from '#bridge/db';
import { DatabaseBridgeService } from '../bridge.ts';
import { followRun } from '../follow-run.ts';
import type { ActiveProject } from './active-project.ts';
import type { ResultSelection } from './result-selection.ts';
import type { ChangesToShow } from './stored-changes.ts';

/** The import of many files, or the merge of many pairs, that is under way. */
export function runningImport(
  { getActiveNode }: ActiveProject,
  { asOneChange }: ChangesToShow,
  { selectRows }: Pick<ResultSelection, 'selectRows'>,
) {
  const database = inject(DatabaseBridgeService);
  const progress = signal<ImportSummary | undefined>(undefined);
  const newRun = () => ({ id: crypto.randomUUID(), isCancelled: false });
  let latest = newRun();

  async function addMultipleFilesCancel(ids: readonly string[]) {
    if (ids.length) await asOneChange(() => database.bulkDeleteDocId(ids.map((id) => ({ _id: id }))));
  }

  /**
   * Imports below `node` and returns the final summary; nothing without a node, or when it was cancelled before `files`
   * were known. A cancelled import leaves nothing behind: what it had stored until it ended is removed. Of a cancelled
   * merge the pairs that are done are kept.
   */
  async function importMultipleResultFiles(
    files: readonly ImportEntry[] | Promise<readonly ImportEntry[]>,
    whenCancelled: 'remove' | 'keep' = 'remove',
    node: ProjectTreeNode | undefined = getActiveNode(),
  ): Promise<ImportSummary | undefined> {
    const run = newRun();
    latest = run;
    /** A cancelled merge may still be busy with its last pair when the next one begins. */
    const showProgress = (summary?: ImportSummary) => {
      if (run === latest) progress.set(summary);
    };
    showProgress();
    const entries = await files;
    if (!node || run.isCancelled) return undefined;
    // messages tell only what is new since the last one
    const status: ImportFileStatus[] = [];
    const fileId: { id: string }[] = [];
    function addMessage(message: ImportSummary) {
      status.push(...message.status);
      fileId.push(...message.fileId);
      showProgress({ ...message, status, fileId });
    }
    let stored: readonly string[] = [];
    async function removeCancelled() {
      if (!run.isCancelled || whenCancelled === 'keep') return;
      const ids = stored;
      stored = [];
      await addMultipleFilesCancel(ids);
    }
    try {
      return await asOneChange(async () => {
        const start = (id: string) => database.addMultipleResultFiles(node.projectId, node.id, entries, id);
        const summary = await followRun('addMultipleResultFilesStatusMsg', addMessage, start, run.id);
        stored = summary.fileId.map(({ id }) => id);
        showProgress(summary);
        await removeCancelled();
        if (stored.length && !run.isCancelled) selectRows([]); // the grid then selects its first row
        return summary;
      });
    } finally {
      await removeCancelled(); // also when the user has cancelled while tree and rows followed
    }
  }

  return {
    importMultipleResultFiles,
    /** Of the import that runs or ran last. */
    importProgress: progress.asReadonly(),
    /** Cancels that import: `importMultipleResultFiles` resolves once the current file is done. */
    addMultipleResultFilesCancel() {
      latest.isCancelled = true;
      return database.addMultipleResultFilesCancel(latest.id);
    },
    addMultipleFilesCancel,
  };
}
