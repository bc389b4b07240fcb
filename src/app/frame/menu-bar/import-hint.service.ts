import { Service, signal } from '@angular/core';

const SHOWN_MS = 4000;

/** Points newcomers to the import commands, once after each start. */
@Service()
export class ImportHintService {
  private readonly shown = signal(true);
  readonly isShown = this.shown.asReadonly();

  constructor() {
    setTimeout(() => this.shown.set(false), SHOWN_MS);
  }
}
