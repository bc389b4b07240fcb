import type { ImportEntry, ImportSummary } from '#bridge/db';
import { ancestorsOf, type ProjectContext } from '../context.ts';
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
    const nodes = [parentId];
    try {
      // Now: the folder may be deleted while results come in.
      nodes.push(...ancestorsOf(await context.store.get(parentId)));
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
    if (summary.succeeded) await finish(context, nodes);
    else context.log.info('[Cache] No files succeeded - skipping cache invalidation');
    return summary;
  }

  async function addMultipleResultFilesCancel(): Promise<void> {
    for (const state of running) state.cancelled = true;
  }

  return { addMultipleResultFiles, addMultipleResultFilesCancel };
}

async function finish({ store, cache, log }: ProjectContext, nodes: readonly string[]): Promise<void> {
  await store.settle().catch((error) => log.warn('[DB] The import is not settled on the disk yet:', error));
  for (const id of nodes) {
    cache.invalidate(id);
    log.info(`[Cache] Invalidated cache for project: ${id}`);
  }
}
