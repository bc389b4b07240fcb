import { Component, computed, inject, signal } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { ReparseStatus } from '#bridge/db';
import { errorText } from '#kit/text/error-text';
import { RunDialogComponent, type Counter } from '../../shared/run-dialog/run-dialog.component.ts';
import { DatabaseBridgeService } from '../../state/bridge.ts';
import { followRun } from '../../state/follow-run.ts';
import { ProjectsService } from '../../state/projects.service.ts';

/** Reads results again from the files that they came from, and counts the outcomes. */
@Component({
  selector: 'app-reparse-cdm-panel',
  imports: [RunDialogComponent],
  template: `
    <app-run-dialog
      i18n-heading
      heading="Refreshing results from original import"
      i18n-closeText
      closeText="Close"
      [done]="reported()?.progress ?? 0"
      [total]="ids.length"
      [counters]="counters()"
      [status]="status()"
      [state]="end() === undefined ? 'running' : 'done'"
      [cancelButton]="end() === undefined ? 'enabled' : 'disabled'"
      (cancelled)="cancel()"
      (closed)="dialog.close()"
    />
  `,
})
export class ReparseCdmPanelComponent {
  protected readonly ids = inject<readonly string[]>(MAT_DIALOG_DATA);
  protected readonly dialog = inject(MatDialogRef);
  private readonly database = inject(DatabaseBridgeService);
  private readonly projects = inject(ProjectsService);
  private readonly runId = crypto.randomUUID();

  protected readonly reported = signal<ReparseStatus | undefined>(undefined);
  /** The text that tells how the run has ended. Reports of the host that come later are ignored. */
  protected readonly end = signal<string | undefined>(undefined);
  protected readonly status = computed(
    () => this.end() ?? this.reported()?.currentFile ?? $localize`Refreshing results: ${this.ids.length}:count:...`,
  );
  protected readonly counters = computed((): readonly Counter[] => {
    const { succeeded = 0, failed = 0, skipped = 0, noAttachment = 0, lossProfile = 0 } = this.reported() ?? {};
    return [
      { text: $localize`Successful`, count: succeeded, sign: 'pass' },
      { text: $localize`Failed`, count: failed, sign: 'fail' },
      { text: $localize`Skipped (type)`, count: skipped, sign: 'marginal' },
      { text: $localize`No original file`, count: noAttachment, sign: 'marginal' },
      { text: $localize`Loss profile`, count: lossProfile, sign: 'pass' },
    ];
  });

  constructor() {
    void this.run();
  }

  private async run() {
    const show = (status: ReparseStatus) => {
      if (this.end() === undefined) this.reported.set(status);
    };
    try {
      await this.projects.asOneChange(() =>
        followRun('reparseCdmStatusMsg', show, (run) => this.database.reparseCdmFromBinary(this.ids, run), this.runId),
      );
      this.finish($localize`Completed`);
    } catch (error) {
      console.error('[ReparseCdmPanel] reparse error:', error);
      this.finish($localize`Error: ${errorText(error)}:reason:`);
    }
  }

  protected cancel() {
    void this.database.reparseCdmFromBinaryCancel(this.runId);
    this.finish($localize`Cancelled`);
  }

  private finish(end: string) {
    this.end.update((before) => before ?? end);
  }
}
