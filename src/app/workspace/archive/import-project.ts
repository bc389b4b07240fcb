import { inject, signal } from '@angular/core';
import { MatDialog, type MatDialogRef } from '@angular/material/dialog';
import type { ImportProgress } from '#bridge/db';
import { errorText } from '#kit/text/error-text';
import { ProjectsService } from '../../state/projects.service.ts';
import { SnackbarService } from '../../state/snackbar.service.ts';
import { ImportProjectProgressComponent } from './import-project-progress.component.ts';

/** The progress dialog opens after this time: a small project is imported before anyone could read it. */
const OPEN_AFTER_MS = 300;

/** Imports a project from an archive that the user chooses. */
export function importProject(): Promise<void> {
  const projects = inject(ProjectsService);
  const dialogs = inject(MatDialog);
  const notices = inject(SnackbarService);
  const progress = signal<ImportProgress>({ phase: 'decompressing', done: 0, total: 0 });
  let dialog: MatDialogRef<unknown> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const open = () => {
    dialog = dialogs.open(ImportProjectProgressComponent, { data: progress, disableClose: true });
  };
  const showProgress = (message: ImportProgress) => {
    progress.set(message);
    timer ??= setTimeout(open, OPEN_AFTER_MS);
  };
  return projects
    .importProject('', showProgress)
    .catch(errorText)
    .then((failure) => {
      clearTimeout(timer);
      dialog?.close();
      if (failure) notices.showError(failure);
    });
}
