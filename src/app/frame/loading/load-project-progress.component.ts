import { Component, computed, inject } from '@angular/core';
import { MatDialogModule } from '@angular/material/dialog';
import { MatProgressBar } from '@angular/material/progress-bar';
import { DialogHeadingDirective } from '#kit/dialog/dialog-heading.directive';
import { ProjectsService } from '../../state/projects.service.ts';

/** How far the load of a large project has come. Open it with `disableClose`; whoever waits for the load closes it. */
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
