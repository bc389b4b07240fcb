import { inject, signal } from '@angular/core';
import type { ImportEntry, ImportFileStatus, ImportSummary, ProjectTreeNode } from '#bridge/db';
import { DatabaseBridgeService } from '../bridge.ts';
import { followRun } from '../follow-run.ts';
import type { ActiveProject } from './active-project.ts';
import type { ResultSelection } from './result-selection.ts';
import type { ChangesToShow } from './stored-changes.ts';

/** Imports many files or merges many pairs of files, and publishes the progress. */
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
   * Imports files into `node` and returns the final summary. Returns undefined when there is no node, or when the user
   * cancels before `files` are known. `whenCancelled` says what happens to the results that a cancelled run has already
   * stored: imports remove them, merges keep them.
   */
  async function importMultipleResultFiles(
    files: readonly ImportEntry[] | Promise<readonly ImportEntry[]>,
    whenCancelled: 'remove' | 'keep' = 'remove',
    node: ProjectTreeNode | undefined = getActiveNode(),
  ): Promise<ImportSummary | undefined> {
    const run = newRun();
    latest = run;
    /** Ignores older runs: a cancelled merge may still be working on its last pair when the next one begins. */
    const showProgress = (summary?: ImportSummary) => {
      if (run === latest) progress.set(summary);
    };
    showProgress();
    const entries = await files;
    if (!node || run.isCancelled) return undefined;
    // each message has only what is new since the previous one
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
      await removeCancelled(); // the user may have cancelled while tree and rows were reloaded
    }
  }

  return {
    importMultipleResultFiles,
    /** The progress of the current import, or of the last one. */
    importProgress: progress.asReadonly(),
    /** Cancels the current import. `importMultipleResultFiles` resolves once the current file is done. */
    addMultipleResultFilesCancel() {
      latest.isCancelled = true;
      return database.addMultipleResultFilesCancel(latest.id);
    },
    addMultipleFilesCancel,
  };
}
