import type { ImportEntry, ImportSummary } from '#bridge/db';
import { isTooLarge } from '../../work/memory-limits.ts';
import type { ProjectContext } from '../context.ts';
import { importEntry } from './import-entry.ts';
import { BulkImportProgress } from './bulk-import-progress.ts';
import type { Preparation, PreparedResult } from './prepare-result.ts';
import { summaryLines } from './summary-lines.ts';

/** Files that are read ahead while those before them are stored, and results that wait for the store. */
const AHEAD = 32;
/** Bytes of a result that doesn't wait beside others. */
const LONG = 2 ** 20;

/** What was read ahead. */
interface Ahead {
  reading: Promise<Preparation>;
  isLong: boolean;
}

/** The import of many files, and the request that stops the imports under way. */
export function bulkImport(context: ProjectContext) {
  const running = new Set<{ run?: string; cancelled: boolean }>();

  /**
   * Nothing for what has to wait until all before it is stored: pairs to merge, whose time depends on that, and files
   * that may take much memory.
   */
  async function readAhead(entry: ImportEntry | undefined): Promise<Ahead | undefined> {
    if (typeof entry !== 'string') return undefined;
    const reading = context.readers.run('prepareFile', entry, context.sealKey());
    try {
      const prepared = await reading;
      return { reading, isLong: prepared.ok && sizeOf(prepared.result) > LONG };
    } catch (error) {
      return isTooLarge(error) ? undefined : { reading, isLong: false }; // told when its turn comes, if it comes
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
        for (; begun < entries.length && ahead.length < AHEAD; begun++) ahead.push(readAhead(entries[begun]));
        // Results are stored in the order of their files, many in one go.
        const read = await ahead.shift();
        if (!read) await told.at(-1);
        if (state.cancelled) break;
        const importing = importEntry(context, { projectId, parentId }, entry, read?.reading);
        told.push(Promise.all([importing, told.at(-1)]).then(([outcome]) => progress.add(outcome)));
        if (!read || read.isLong) await told.at(-1);
        if (told.length === AHEAD) await told.shift();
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

/** Puts what an import has stored on the disk for good. */
export const settle = ({ store, log }: ProjectContext): Promise<void> =>
  store.settle().catch((error) => log.warn('[DB] The import is not settled on the disk yet:', error));
