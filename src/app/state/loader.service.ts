import { Service, signal } from '@angular/core';

/** Says that the whole window has to wait. Calls are not counted: the first `hide` ends it. */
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

  /** Shows it for as long as `work` lasts, also when that fails. */
  async during<Result>(work: Promise<Result>): Promise<Result> {
    this.show();
    try {
      return await work;
    } finally {
      this.hide();
    }
  }
}
