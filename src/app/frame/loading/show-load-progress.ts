import { effect, inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { ProjectsService } from '../../state/projects.service.ts';
import { LoadProjectProgressComponent } from './load-project-progress.component.ts';

const PATIENCE_MS = 200;

/** Shows how far the load of the results has come, if it takes long. */
export function showLoadProgress() {
  const { areRowsLoading } = inject(ProjectsService);
  const dialogs = inject(MatDialog);

  effect((onCleanup) => {
    if (!areRowsLoading()) return;
    const timer = setTimeout(() => {
      const dialog = dialogs.open(LoadProjectProgressComponent, { disableClose: true });
      onEnd = () => dialog.close();
    }, PATIENCE_MS);
    let onEnd = () => clearTimeout(timer);
    onCleanup(() => onEnd());
  });
}
