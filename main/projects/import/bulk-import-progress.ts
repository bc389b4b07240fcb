import type { ImportSummary } from '#bridge/db';
import type { Push } from '#bridge/objects';
import type { EntryOutcome } from './import-entry.ts';

/** A thousand results can be stored each second: the screens get the first one at once, then several at a time. */
const NEWS_INTERVAL_MS = 50;
/** Without news the last figures are repeated, or the dialog would think that the import has stalled. */
const REPEAT_INTERVAL_MS = 500;

/** Counts the outcomes of an import and sends them to the screens, also while a large file takes long. */
export class BulkImportProgress {
  private readonly push: Push;
  private readonly timer: NodeJS.Timeout;
  private readonly counts: Omit<ImportSummary, 'status' | 'fileId'>;
  private readonly outcomes: EntryOutcome[] = [];
  private told = 0;
  private toldAt = performance.now();

  constructor(push: Push, total: number, run?: string) {
    this.push = push;
    this.counts = { ...(run !== undefined && { run }), total, progress: 0, succeeded: 0, duplicates: 0, cdmErrors: 0 };
    this.timer = setInterval(() => this.follow(), NEWS_INTERVAL_MS);
  }

  add(outcome: EntryOutcome): void {
    this.counts.progress++;
    if (outcome.counted) this.counts[outcome.counted]++;
    this.outcomes.push(outcome);
    this.follow();
  }

  stop(): void {
    clearInterval(this.timer);
    if (this.told < this.outcomes.length) this.tell();
  }

  get summary(): ImportSummary {
    return this.summaryOf(this.outcomes);
  }

  private follow(): void {
    const hasNews = this.told < this.outcomes.length;
    const isFirst = hasNews && !this.told;
    const interval = hasNews ? NEWS_INTERVAL_MS : REPEAT_INTERVAL_MS;
    if (isFirst || performance.now() - this.toldAt >= interval) this.tell();
  }

  private tell(): void {
    this.push('addMultipleResultFilesStatusMsg', this.summaryOf(this.outcomes.slice(this.told)));
    this.told = this.outcomes.length;
    this.toldAt = performance.now();
  }

  private summaryOf(outcomes: readonly EntryOutcome[]): ImportSummary {
    const status = outcomes.map(({ id: _, ...status }) => status);
    return { ...this.counts, status, fileId: outcomes.flatMap(({ id }) => (id === undefined ? [] : [{ id }])) };
  }
}
