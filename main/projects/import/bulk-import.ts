import type { ImportEntry, ImportSummary } from '#bridge/db';
import type { ProjectContext } from '../context.ts';
import { importEntry, readFile } from './import-entry.ts';
import { ImportProgress } from './import-progress.ts';
import type { Preparation } from './prepare-result.ts';
import { summaryLines } from './summary-lines.ts';

/** Files that are read ahead while those before them are stored, and results that wait for the store. */
const AHEAD = 32;

/** The import of many files, and the request that stops the imports under way. */
export function bulkImport(context: ProjectContext) {
  const running = new Set<{ run?: string; cancelled: boolean }>();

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
    const state = { run, cancelled: false };
    running.add(state);
    const progress = new ImportProgress(context.push, entries.length, run);
    try {
      const ahead: (Promise<Preparation> | undefined)[] = [];
      const told: Promise<void>[] = [];
      let begun = 0;
      for (const entry of entries) {
        for (; begun < entries.length && ahead.length < AHEAD; begun++) ahead.push(readAhead(entries[begun]));
        const reading = ahead.shift();
        // Results are stored in the order of their files, many in one go.
        await (reading ? reading.catch(() => undefined) : told.at(-1));
        if (state.cancelled) break;
        const importing = importEntry(context, { projectId, parentId }, entry, reading);
        told.push(Promise.all([importing, told.at(-1)]).then(([outcome]) => progress.add(outcome)));
        if (!reading) await told.at(-1);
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

/** Puts what an import has stored on the disk for good. */
export const settle = ({ store, log }: ProjectContext): Promise<void> =>
  store.settle().catch((error) => log.warn('[DB] The import is not settled on the disk yet:', error));
