import { inject } from '@angular/core';
import { AppWaitService } from '#kit/frame/app-wait.service';
import { info, SnackbarService } from '../state/snackbar.service.ts';

type ExportWork = (showProgress: (done: number, total: number) => void) => Promise<void>;

/**
 * Returns a function that turns an export into a command. The command shows its progress, and doesn't start again while
 * it runs.
 */
export function oneAtATime() {
  const waits = inject(AppWaitService);
  const notices = inject(SnackbarService);
  let isRunning = false;

  return function commandOf(work: ExportWork) {
    return async function runExport() {
      if (isRunning) return notices.openSnackBar($localize`The export is still running.`, info);
      isRunning = true;
      const wait = waits.startWait(true);
      try {
        await work((done, total) => wait.progress((done / total) * 100));
      } finally {
        wait.complete();
        isRunning = false;
      }
    };
  };
}
