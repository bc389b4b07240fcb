import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, LOCALE_ID, resource, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import type { JumboReportRequest, ReportName } from '#bridge/reports';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import { SelectComponent } from '#kit/form/select.component';
import type { Submit } from '#kit/form/submit';
import { IconComponent } from '#kit/icon/icon.component';
import { Commands } from '../commands/commands.ts';
import { ApiBridgeService, ReportBridgeService } from '../state/bridge.ts';
import { ProjectsService } from '../state/projects.service.ts';
import { SharedService } from '../state/view/shared.service.ts';
import { MarkerSettingsService } from '../state/marker-settings.service.ts';
import { JumboReportService } from './jumbo-report.service.ts';
import { reportProblems } from './report-problems.ts';
import { fileSizes, reportRows, reportTitle } from './report-rows.ts';

/** Starts a report of the selected results. The host makes it, while the user goes on working. */
@Component({
  selector: 'app-report-dialog',
  imports: [DecimalPipe, FormDialogComponent, IconComponent, MatButton, SelectComponent],
  template: `
    <kit-form-dialog
      [heading]="row.heading"
      i18n-submitText
      submitText="Start Report"
      [canSubmit]="!!folder()"
      [submit]="start"
    >
      <p i18n>
        Selected results: {{ results.length | number }}. The report will be generated in the background, so you can
        continue working.
      </p>
      @if (sizes.length) {
        <kit-select i18n-label label="Results per document" [field]="fields.size" [choices]="sizes" />
      }
      <div class="folder">
        <button matButton="outlined" type="button" (click)="chooseFolder()" i18n>Choose Output Folder</button>
        <span [title]="folder()">{{ folder() }}</span>
      </div>
      <button action matButton type="button" (click)="commands.run('project-report-info')">
        <orvenna-icon icon="clipboard-list" />
        <ng-container i18n>Report Information</ng-container>
      </button>
    </kit-form-dialog>
  `,
  styles: `
    p {
      margin: 0 0 var(--lum-4);
    }
    .folder {
      display: flex;
      align-items: center;
      gap: var(--lum-3);
    }
    .folder button {
      flex: none;
    }
    orvenna-icon {
      margin-right: var(--lum-1);
    }
    span {
      overflow-wrap: anywhere;
    }
  `,
})
export class ReportDialogComponent {
  private readonly report = inject<ReportName>(MAT_DIALOG_DATA);
  protected readonly row = reportRows[this.report];
  private readonly api = inject(ApiBridgeService);
  private readonly files = inject(ReportBridgeService);
  private readonly reports = inject(JumboReportService);
  protected readonly commands = inject(Commands);
  private readonly markers = inject(MarkerSettingsService);
  private readonly locale = inject(LOCALE_ID);
  private readonly projects = inject(ProjectsService);
  private readonly node = this.projects.getActiveNode();
  private readonly grid = inject(SharedService);
  protected readonly results = this.grid.sortDataAsPerGrid(this.projects.selectedRows());

  protected readonly sizes = (this.row.hasSizes ? fileSizes(this.results.length) : []).map((size) => ({
    value: String(size),
    text: size.toLocaleString(this.locale),
  }));
  protected readonly fields = form(signal({ size: this.sizes[0]?.value ?? '' }));

  private readonly lastFolder = resource({
    loader: async () => (await this.api.getUserSetting(this.row.folderKey, '')) || (await this.api.getDownloadsPath()),
  });
  private readonly chosenFolder = signal('');
  protected readonly folder = computed(
    () => this.chosenFolder() || (this.lastFolder.hasValue() ? this.lastFolder.value() : ''),
  );

  protected async chooseFolder() {
    const folder = await this.files.chooseSaveDirectory();
    if (!folder) return;
    this.chosenFolder.set(folder);
    await this.api.setUserSetting(this.row.folderKey, folder);
  }

  protected readonly start: Submit = async ({ stop }) => {
    const size = this.fields.size().value();
    const reply = await this.reports.startReport({
      report: this.report,
      resultIds: this.results.map(({ id }) => id),
      nodeId: this.node?.id ?? '',
      splitSize: size ? Number(size) : 'none',
      outputDir: this.folder(),
      reportTitle: reportTitle(this.row, this.node?.name ?? '', new Date()),
      locale: this.locale,
      markers: this.shownMarkers(),
      columns: this.grid.shownColumns(),
    });
    if (!reply.ok) return reportProblems[reply.problem];
    if (stop?.aborted) await this.reports.cancelJob(reply.jobId);
    return undefined;
  };

  private shownMarkers(): JumboReportRequest['markers'] {
    if (!this.markers.allVisible()) return 'none';
    return this.markers.abcEnabled() ? 'all' : 'A and B';
  }
}
