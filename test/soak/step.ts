/** The members that a result must have. Absent ones aren't checked. */
export interface Expected {
  parent?: string;
  location?: string;
  cdmVersion?: string;
}

export const ARCHIVE = 'a.lzp';

/** A project that is being archived and imported again, with the number of its results. */
export interface Archiving {
  projectId: string;
  results: number;
}

/** What the worker reports: documents that it is about to change, and what the database has acknowledged. */
export type Step = { begun: string[]; archiving?: Archiving } | { kept: Record<string, Expected> } | { gone: string[] };

/** What must be true after the worker was killed. Nothing is expected of the documents that it was changing. */
export class Acknowledged {
  readonly kept = new Map<string, Expected>();
  readonly gone = new Set<string>();
  archiving: Archiving | undefined;
  private beingChanged: string[] = [];

  note(step: Step): void {
    if ('begun' in step) {
      this.beingChanged = step.begun;
      this.archiving = step.archiving;
      return;
    }
    this.beingChanged = [];
    if ('gone' in step) {
      for (const id of step.gone) {
        this.kept.delete(id);
        this.gone.add(id);
      }
    } else {
      this.archiving = undefined;
      for (const [id, expected] of Object.entries(step.kept)) this.kept.set(id, { ...this.kept.get(id), ...expected });
    }
  }

  /** Call this when the worker was killed. */
  end(): void {
    for (const id of this.beingChanged) this.kept.delete(id);
    this.beingChanged = [];
  }
}
