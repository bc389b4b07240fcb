import { inject, signal } from '@angular/core';
import { MatDialog, type MatDialogRef } from '@angular/material/dialog';
import type { ImportProgress } from '#bridge/db';
import { errorText } from '#kit/text/error-text';
import { ProjectsService } from '../../state/projects.service.ts';
import { SnackbarService } from '../../state/snackbar.service.ts';
import { ImportProjectProgressComponent } from './import-project-progress.component.ts';

/** Brings in a project from an archive that the user chooses. */
export function importProject(): Promise<void> {
  const { importProject } = inject(ProjectsService);
  const dialogs = inject(MatDialog);
  const notices = inject(SnackbarService);
  const progress = signal<ImportProgress>({ phase: 'decompressing', done: 0, total: 0 });
  let shown: MatDialogRef<unknown> | undefined;
  let opening: ReturnType<typeof setTimeout> | undefined;

  const open = () => {
    shown = dialogs.open(ImportProjectProgressComponent, { data: progress, disableClose: true });
  };
  const show = (now: ImportProgress) => {
    progress.set(now);
    opening ??= setTimeout(open, 300); // a small project is there before anyone could read it
  };
  return importProject('', show)
    .catch(errorText)
    .then((failure) => {
      clearTimeout(opening);
      shown?.close();
      if (failure) notices.showError(failure);
    });
}
