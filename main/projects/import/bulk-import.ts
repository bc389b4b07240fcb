import type { ImportEntry, ImportSummary } from '#bridge/db';
import { isTooLarge } from '../../work/memory-limits.ts';
import type { ProjectContext } from '../context.ts';
import { importEntry } from './import-entry.ts';
import { BulkImportProgress } from './bulk-import-progress.ts';
import type { Preparation, PreparedResult } from './prepare-result.ts';
import { summaryLines } from './summary-lines.ts';

/** How many files are read ahead while others are stored, and how many results wait for the store. */
const MAX_AHEAD = 32;
/** The import waits until a result of more bytes is stored, so that few of them are in memory. */
const LARGE_BYTES = 2 ** 20;

/** A file that was read ahead. */
interface Ahead {
  reading: Promise<Preparation>;
  isLarge: boolean;
}

/** Imports many files, and cancels imports. */
export function bulkImport(context: ProjectContext) {
  const running = new Set<{ run?: string; cancelled: boolean }>();

  /**
   * Returns undefined for entries that have to wait until all before them are stored: pairs to merge, whose test time
   * depends on these, and files that may take much memory.
   */
  async function readAhead(entry: ImportEntry | undefined): Promise<Ahead | undefined> {
    if (typeof entry !== 'string') return undefined;
    const reading = context.readers.run('prepareFile', entry, context.sealKey());
    try {
      const prepared = await reading;
      return { reading, isLarge: prepared.ok && sizeOf(prepared.result) > LARGE_BYTES };
    } catch (error) {
      return isTooLarge(error) ? undefined : { reading, isLarge: false }; // reported when it is the file's turn
    }
  }

  async function addMultipleResultFiles(
    projectId: string,
    parentId: string,
    entries: readonly ImportEntry[],
    run?: string,
  ): Promise<ImportSummary> {
    const state = { run, cancelled: false };
    running.add(state);
    const progress = new BulkImportProgress(context.push, entries.length, run);
    try {
      const ahead: ReturnType<typeof readAhead>[] = [];
      const told: Promise<void>[] = [];
      let begun = 0;
      for (const entry of entries) {
        for (; begun < entries.length && ahead.length < MAX_AHEAD; begun++) ahead.push(readAhead(entries[begun]));
        // Results are stored in the order of their files, many in one commit.
        const read = await ahead.shift();
        if (!read) await told.at(-1);
        if (state.cancelled) break;
        const importing = importEntry(context, { projectId, parentId }, entry, read?.reading);
        told.push(Promise.all([importing, told.at(-1)]).then(([outcome]) => progress.add(outcome)));
        if (!read || read.isLarge) await told.at(-1);
        if (told.length === MAX_AHEAD) await told.shift();
      }
      await told.at(-1);
    } finally {
      running.delete(state);
      progress.stop();
    }
    const { summary } = progress;
    context.log.info(summaryLines(summary).join('\n'));
    await settle(context);
    return summary;
  }

  async function addMultipleResultFilesCancel(run?: string): Promise<void> {
    for (const state of running) if (run === undefined || state.run === run) state.cancelled = true;
    if ([...running].every(({ cancelled }) => cancelled)) context.readers.stop();
  }

  return { addMultipleResultFiles, addMultipleResultFilesCancel };
}

const sizeOf = ({ json, source }: PreparedResult) => json.length + (source?.data.length ?? 0);

/** Waits until all that was imported would survive a power cut. */
export const settle = ({ store, log }: ProjectContext): Promise<void> =>
  store.settle().catch((error) => log.warn('[DB] The import is not settled on the disk yet:', error));
