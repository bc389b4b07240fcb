import { computed, linkedSignal, Service, signal, type Signal } from '@angular/core';

/** A wait that its owner has to end. */
export interface AppWaitContext {
  complete(): void;
}
/** A wait that also reports its progress, in percent. */
export interface AppProgressContext extends AppWaitContext {
  progress(percent: number | undefined): void;
}

interface Wait {
  context: AppWaitContext;
  percent?: Signal<number | undefined>;
}

/** Tells the frame when the application is busy. */
@Service()
export class AppWaitService {
  private readonly waits = signal<readonly Wait[]>([]);

  readonly isWaiting = computed(() => this.waits().length > 0);

  /** The progress of the first wait that reports it. It stays after the last wait, because the bar still fades out. */
  readonly progress: Signal<number | undefined> = linkedSignal<readonly Wait[], number | undefined>({
    source: this.waits,
    computation: (waits, last) => {
      if (!waits.length) return last?.value;
      const measured = waits.find((wait) => wait.percent);
      return measured && (measured.percent?.() ?? 0);
    },
  }).asReadonly();

  startWait(hasProgress: true): AppProgressContext;
  startWait(hasProgress?: false): AppWaitContext;
  startWait(hasProgress = false): AppWaitContext {
    const percent = signal<number | undefined>(0);
    const complete = () => this.waits.update((waits) => waits.filter((wait) => wait.context !== context));
    const context = hasProgress ? { complete, progress: percent.set } : { complete };
    this.waits.update((waits) => [...waits, { context, percent: hasProgress ? percent : undefined }]);
    return context;
  }

  /** Shows the application as busy until `work` has ended or failed. */
  async during<Result>(work: Promise<Result>): Promise<Result> {
    const wait = this.startWait();
    try {
      return await work;
    } finally {
      wait.complete();
    }
  }
}
