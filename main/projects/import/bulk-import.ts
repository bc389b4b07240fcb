import type { ImportEntry, ImportSummary } from '#bridge/db';
import type { ProjectContext } from '../context.ts';
import { importEntry, readFile } from './import-entry.ts';
import { ImportProgress } from './import-progress.ts';
import type { Preparation } from './prepare-result.ts';
import { summaryLines } from './summary-lines.ts';

/** Files that are read ahead while the one before them is stored. */
const AHEAD = 8;

/** The import of many files, and the request that stops the imports under way. */
export function bulkImport(context: ProjectContext) {
  const running = new Set<{ cancelled: boolean }>();

  /** Merged pairs have to wait: their time depends on what is stored before them. */
  function readAhead(entry: ImportEntry | undefined): Promise<Preparation> | undefined {
    const reading = typeof entry === 'string' ? readFile(context, entry) : undefined;
    reading?.catch(() => undefined); // Told when its turn comes, if it comes.
    return reading;
  }

  async function addMultipleResultFiles(
    projectId: string,
    parentId: string,
    entries: readonly ImportEntry[],
    run?: string,
  ): Promise<ImportSummary> {
    const state = { cancelled: false };
    running.add(state);
    const progress = new ImportProgress(context.push, entries.length, run);
    try {
      const ahead: (Promise<Preparation> | undefined)[] = [];
      let begun = 0;
      for (const entry of entries) {
        if (state.cancelled) break;
        for (; begun < entries.length && ahead.length < AHEAD; begun++) ahead.push(readAhead(entries[begun]));
        const place = { projectId, parentId };
        progress.add(await importEntry(context, place, entry, ahead.shift()));
      }
    } finally {
      running.delete(state);
      progress.stop();
    }
    const { summary } = progress;
    context.log.info(summaryLines(summary).join('\n'));
    await settle(context);
    return summary;
  }

  async function addMultipleResultFilesCancel(): Promise<void> {
    for (const state of running) state.cancelled = true;
    context.readers.stop();
  }

  return { addMultipleResultFiles, addMultipleResultFilesCancel };
}

/** Puts what an import has stored on the disk for good. */
export const settle = ({ store, log }: ProjectContext): Promise<void> =>
  store.settle().catch((error) => log.warn('[DB] The import is not settled on the disk yet:', error));
