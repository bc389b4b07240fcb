import { effect, inject } from '@angular/core';
import { MatDialog, type MatDialogRef } from '@angular/material/dialog';
import { ProjectsService } from '../../state/projects.service.ts';
import { LoadProjectProgressComponent } from './load-project-progress.component.ts';

const PATIENCE_MS = 200;

/** Shows how far the load of the results has come, if it takes long. */
export function showLoadProgress() {
  const { areRowsLoading } = inject(ProjectsService);
  const dialogs = inject(MatDialog);

  effect((onCleanup) => {
    if (!areRowsLoading()) return;
    let dialog: MatDialogRef<LoadProjectProgressComponent> | undefined;
    const timer = setTimeout(() => {
      dialog = dialogs.open(LoadProjectProgressComponent, { disableClose: true });
    }, PATIENCE_MS);
    onCleanup(() => {
      clearTimeout(timer);
      dialog?.close();
    });
  });
}
