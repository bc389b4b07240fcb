import { Component, computed, inject, type Signal } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { DialogHeadingDirective } from '#kit/dialog/dialog-heading.directive';
import type { ImportProgress } from '#bridge/db';
import { importText } from './progress-texts.ts';

/** Shows the progress of the import of a project. `importProject` opens and closes it. */
@Component({
  selector: 'app-import-project-progress',
  imports: [DialogHeadingDirective, MatDialogModule, MatProgressBarModule],
  template: `
    @let current = progress();
    <h2 kitDialogHeading i18n>Importing Project</h2>
    <mat-dialog-content>
      <p role="status">{{ text() }}</p>
      <mat-progress-bar
        [mode]="current.phase === 'counting' ? 'indeterminate' : 'determinate'"
        [value]="(100 * current.done) / (current.total || 1)"
      />
    </mat-dialog-content>
  `,
  styles: `
    mat-dialog-content {
      width: 380px;
      box-sizing: content-box;
    }
    p {
      margin: 0 0 var(--lum-2);
    }
  `,
})
export class ImportProjectProgressComponent {
  protected readonly progress = inject<Signal<ImportProgress>>(MAT_DIALOG_DATA);
  protected readonly text = computed(() => importText(this.progress()));
}
