import { Service, signal } from '@angular/core';

/** Covers the whole window while the user has to wait. Calls are not counted: the first `hide` uncovers it. */
@Service()
export class LoaderService {
  private readonly busy = signal(false);
  readonly loading = this.busy.asReadonly();

  show() {
    this.busy.set(true);
  }

  hide() {
    this.busy.set(false);
  }

  /** Covers the window until `work` has ended or failed. */
  async during<Result>(work: Promise<Result>): Promise<Result> {
    this.show();
    try {
      return await work;
    } finally {
      this.hide();
    }
  }
}
