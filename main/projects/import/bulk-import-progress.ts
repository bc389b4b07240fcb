import type { ImportSummary } from '#bridge/db';
import type { Push } from '#bridge/objects';
import type { EntryOutcome } from './import-entry.ts';

/** A thousand results can be stored each second. The screens get the first one at once, and then several at a time. */
const REPORT_INTERVAL_MS = 50;
/** When nothing has changed, the last figures are sent again, or the dialog would think that the import has stalled. */
const REPEAT_INTERVAL_MS = 500;

/** Counts the outcomes of an import and sends them to the screens. */
export class BulkImportProgress {
  private readonly push: Push;
  private readonly timer: NodeJS.Timeout;
  private readonly counts: Omit<ImportSummary, 'status' | 'fileId'>;
  private readonly outcomes: EntryOutcome[] = [];
  private reportedCount = 0;
  private reportedAt = performance.now();

  constructor(push: Push, total: number, run?: string) {
    this.push = push;
    this.counts = { ...(run !== undefined && { run }), total, progress: 0, succeeded: 0, duplicates: 0, cdmErrors: 0 };
    this.timer = setInterval(() => this.reportIfDue(), REPORT_INTERVAL_MS);
  }

  add(outcome: EntryOutcome): void {
    this.counts.progress++;
    if (outcome.counted) this.counts[outcome.counted]++;
    this.outcomes.push(outcome);
    this.reportIfDue();
  }

  stop(): void {
    clearInterval(this.timer);
    if (this.reportedCount < this.outcomes.length) this.report();
  }

  get summary(): ImportSummary {
    return this.summaryOf(this.outcomes);
  }

  private reportIfDue(): void {
    const hasUnreported = this.reportedCount < this.outcomes.length;
    const isFirst = hasUnreported && !this.reportedCount;
    const interval = hasUnreported ? REPORT_INTERVAL_MS : REPEAT_INTERVAL_MS;
    if (isFirst || performance.now() - this.reportedAt >= interval) this.report();
  }

  private report(): void {
    this.push('addMultipleResultFilesStatusMsg', this.summaryOf(this.outcomes.slice(this.reportedCount)));
    this.reportedCount = this.outcomes.length;
    this.reportedAt = performance.now();
  }

  private summaryOf(outcomes: readonly EntryOutcome[]): ImportSummary {
    const status = outcomes.map(({ id: _, ...fileStatus }) => fileStatus);
    return { ...this.counts, status, fileId: outcomes.flatMap(({ id }) => (id === undefined ? [] : [{ id }])) };
  }
}
