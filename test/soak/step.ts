/** What a result must have: only the members that are given. */
export interface Expected {
  parent?: string;
  location?: string;
  cdmVersion?: string;
}

export const ARCHIVE = 'a.lzp';

/** A project on its way into an archive and back, with the number of its results: all must be here or there. */
export interface Archiving {
  projectId: string;
  results: number;
}

/** What the worker tells: documents that it is about to change, and what the database has acknowledged. */
export type Step = { begun: string[]; archiving?: Archiving } | { kept: Record<string, Expected> } | { gone: string[] };

/** What must be true after the worker's end; nothing is known of the documents that were in work. */
export class Acknowledged {
  readonly kept = new Map<string, Expected>();
  readonly gone = new Set<string>();
  archiving: Archiving | undefined;
  private inWork: string[] = [];

  note(step: Step): void {
    if ('begun' in step) {
      this.inWork = step.begun;
      this.archiving = step.archiving;
      return;
    }
    this.inWork = [];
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

  /** The worker was killed: what it had begun may be done or not, but never half. */
  end(): void {
    for (const id of this.inWork) this.kept.delete(id);
    this.inWork = [];
  }
}
