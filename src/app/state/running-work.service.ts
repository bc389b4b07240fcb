import { inject, Service } from '@angular/core';
import { DialogService } from '#kit/dialog/dialog.service';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { askBeforeLeaving } from '#kit/frame/leaving';

/** Knows which work is running, and asks the user before the program ends and leaves it unfinished. */
@Service()
export class RunningWork {
  private readonly dialogs = inject(DialogService);
  private readonly followed: { readonly isRunning: () => boolean; readonly text: string }[] = [];

  constructor() {
    this.follow(inject(AppWaitService).isWaiting, $localize`Files are being transferred.`);
    askBeforeLeaving(() => this.runningTexts().length > 0);
  }

  private runningTexts(): string[] {
    return this.followed.filter(({ isRunning }) => isRunning()).map(({ text }) => text);
  }

  /** Adds a kind of work. `text` is a sentence that tells the user what is running. */
  follow(isRunning: () => boolean, text: string) {
    this.followed.push({ isRunning, text });
  }

  /** Calls `end` to end the program. While work is running, the user is asked first. */
  endProgram(end: () => Promise<void>) {
    const texts = this.runningTexts();
    if (!texts.length) {
      void end();
      return;
    }
    this.dialogs.confirm({
      title: $localize`Lumatrace is still busy`,
      content: [...texts, $localize`If Lumatrace ends now, this stays unfinished.`].join('\n'),
      confirmText: $localize`End anyway`,
      defaultCancel: true,
      confirmAction: end,
    });
  }
}
