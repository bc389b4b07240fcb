import { Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { DialogHeadingDirective } from '#kit/dialog/dialog-heading.directive';
import { ApiBridgeService } from '../state/bridge.ts';
import { RunningWork } from '../state/running-work.service.ts';

/** Shown when there are no projects. The user can only close the program. Open it with `disableClose`, 440px wide. */
@Component({
  selector: 'app-no-projects-dialog',
  imports: [DialogHeadingDirective, MatButtonModule, MatDialogModule],
  template: `
    <h2 kitDialogHeading i18n>Projects Could Not Be Loaded</h2>
    <mat-dialog-content>
      <p i18n>Lumatrace was unable to load your projects.</p>
      <p i18n>
        This can happen if the database is still initializing or encountered an error. Please restart the application.
      </p>
      <p i18n>
        If the problem persists after restarting, please contact support — your project data may need to be repaired.
      </p>
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton="filled" type="button" (click)="close()" i18n>Close Lumatrace</button>
    </mat-dialog-actions>
  `,
})
export class NoProjectsDialogComponent {
  private readonly api = inject(ApiBridgeService);
  private readonly running = inject(RunningWork);

  protected close = () => this.running.endProgram(this.api.exit);
}
