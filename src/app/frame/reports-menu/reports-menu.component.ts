import { CdkMenu, CdkMenuItem } from '@angular/cdk/menu';
import { Component, inject } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { Commands } from '../../commands/commands.ts';
import { reportRows } from '../../reports/report-rows.ts';
import { ReportsCatalogue } from './reports-catalogue.ts';

/** An entry for each report of the catalogue. */
@Component({
  selector: 'app-reports-menu',
  imports: [CdkMenu, CdkMenuItem, MatTooltip],
  template: `
    @let why = commands.whyDisabled('report-item');
    <div cdkMenu class="lum-menu" (mousedown)="$event.preventDefault()">
      @for (report of catalogue.reports(); track report.id) {
        <button
          cdkMenuItem
          type="button"
          [cdkMenuItemDisabled]="why !== undefined"
          [matTooltip]="why"
          matTooltipPosition="right"
          (cdkMenuItemTriggered)="commands.run('report-item', report)"
        >
          {{ rows[report.menuName]?.label ?? report.menuName }}
        </button>
      }
    </div>
  `,
})
export class ReportsMenuComponent {
  protected readonly catalogue = inject(ReportsCatalogue);
  protected readonly commands = inject(Commands);
  protected readonly rows = reportRows;
}
