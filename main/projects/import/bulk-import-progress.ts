import type { ImportSummary } from '#bridge/db';
import type { Push } from '#bridge/objects';
import type { EntryOutcome } from './import-entry.ts';

/** Results are stored by the thousand a second: the screens hear of the first at once, then of a few at a time. */
const TOGETHER_MS = 50;
/** A dialog takes a longer silence for a stalled run. */
const REPEAT_MS = 500;

/** Counts what becomes of the entries, and tells the screens, also while a long one is in work. */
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
    this.timer = setInterval(() => this.follow(), TOGETHER_MS);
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
    const pause = !hasNews ? REPEAT_MS : this.told ? TOGETHER_MS : 0;
    if (performance.now() - this.toldAt >= pause) this.tell();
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
