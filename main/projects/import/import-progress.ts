import type { ImportSummary } from '#bridge/db';
import type { Push } from '#bridge/objects';
import type { EntryOutcome } from './import-entry.ts';

/** A dialog takes a longer silence for a stalled run. */
const REPEAT_MS = 500;

/** Counts what becomes of the entries, and tells the screens after each, and while a long one is in work. */
export class ImportProgress {
  private readonly push: Push;
  private readonly repeat: NodeJS.Timeout;
  private readonly counts: Omit<ImportSummary, 'status' | 'fileId'>;
  private readonly status: ImportSummary['status'][number][] = [];
  private readonly fileId: { id: string }[] = [];

  constructor(push: Push, total: number, run?: string) {
    this.push = push;
    this.counts = { ...(run !== undefined && { run }), total, progress: 0, succeeded: 0, duplicates: 0, cdmErrors: 0 };
    this.repeat = setInterval(() => this.tell([], []), REPEAT_MS);
  }

  add({ id, ...status }: EntryOutcome): void {
    this.counts.progress++;
    if (status.counted) this.counts[status.counted]++;
    const stored = id === undefined ? [] : [{ id }];
    this.status.push(status);
    this.fileId.push(...stored);
    this.tell([status], stored);
    this.repeat.refresh();
  }

  stop(): void {
    clearInterval(this.repeat);
  }

  get summary(): ImportSummary {
    return { ...this.counts, status: this.status, fileId: this.fileId };
  }

  private tell(status: ImportSummary['status'], fileId: ImportSummary['fileId']): void {
    this.push('addMultipleResultFilesStatusMsg', { ...this.counts, status, fileId });
  }
}
