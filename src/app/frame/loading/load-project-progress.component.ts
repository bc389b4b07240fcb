import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { MatDialogModule } from '@angular/material/dialog';
import { MatProgressBar } from '@angular/material/progress-bar';
import type { LoadProjectProgress } from '#bridge/db';
import { listen } from '../../state/bridge.ts';

/** How far the load of a large project has come. Open it with `disableClose`; whoever waits for the load closes it. */
@Component({
  selector: 'app-load-project-progress',
  imports: [MatDialogModule, MatProgressBar],
  template: `
    <h2 mat-dialog-title i18n>Loading Project</h2>
    <mat-dialog-content>
      <p i18n>Loading test results...</p>
      <mat-progress-bar [value]="progress()" />
      @let load = loaded();
      <p>
        @if (load.total > 0) {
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
  protected readonly loaded = signal<LoadProjectProgress>({ done: 0, total: 0 });
  protected readonly progress = computed(() => {
    const { done, total } = this.loaded();
    return total ? Math.round((done / total) * 100) : 0;
  });

  constructor() {
    inject(DestroyRef).onDestroy(listen('loadProjectProgress', (progress) => this.loaded.set(progress)));
  }
}
