import { inject, Service } from '@angular/core';
import { DialogService } from '#kit/dialog/dialog.service';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { askBeforeLeaving } from '#kit/frame/leaving';

/** Knows what would stay unfinished if the program ended now, and asks before that. */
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

  /** `text` says in a sentence what is under way. */
  follow(isRunning: () => boolean, text: string) {
    this.followed.push({ isRunning, text });
  }

  /** Ends the program by `end`, once the user agrees to lose what runs. */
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
