import { Component, computed, effect, inject } from '@angular/core';
import { MatDialog, MatDialogModule, type MatDialogRef } from '@angular/material/dialog';
import { MatProgressBar } from '@angular/material/progress-bar';
import { DialogHeadingDirective } from '#kit/dialog/dialog-heading.directive';
import { ProjectsService } from '../../state/projects.service.ts';

/** A dialog with the progress while a large project loads. */
@Component({
  selector: 'app-load-project-progress',
  imports: [DialogHeadingDirective, MatDialogModule, MatProgressBar],
  template: `
    <h2 kitDialogHeading i18n>Loading Project</h2>
    <mat-dialog-content>
      <p i18n>Loading test results...</p>
      <mat-progress-bar [value]="progress()" />
      <p>
        @if (loaded(); as load) {
          <ng-container i18n>{{ load.done }} of {{ load.total }} results</ng-container>
        }
      </p>
    </mat-dialog-content>
  `,
  styles: `
    mat-dialog-content {
      min-width: 320px;
    }
    p {
      min-height: 18px;
    }
  `,
})
export class LoadProjectProgressComponent {
  protected readonly loaded = inject(ProjectsService).rowsProgress;
  protected readonly progress = computed(() => {
    const { done, total } = this.loaded() ?? { done: 0, total: 1 };
    return Math.round((done / total) * 100);
  });
}

const SHOW_DELAY_MS = 200;

/** Opens the dialog whenever loading results takes long. */
export function showLoadProgress() {
  const { areRowsLoading } = inject(ProjectsService);
  const dialogs = inject(MatDialog);

  effect((onCleanup) => {
    if (!areRowsLoading()) return;
    let dialog: MatDialogRef<LoadProjectProgressComponent> | undefined;
    function open() {
      // The dialog takes the focus. While the user types, such as a new name for the project, it has to wait.
      if (document.activeElement?.matches(':read-write')) timer = setTimeout(open, SHOW_DELAY_MS);
      else dialog = dialogs.open(LoadProjectProgressComponent, { disableClose: true });
    }
    let timer = setTimeout(open, SHOW_DELAY_MS);
    onCleanup(() => {
      clearTimeout(timer);
      dialog?.close();
    });
  });
}
