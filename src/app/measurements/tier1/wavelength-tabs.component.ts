import { Component, computed, input, linkedSignal } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import type { ColDef } from 'ag-grid-community';
import { TableComponent } from '#kit/grid/table.component';
import { statusClass, statusKind } from '#kit/status/status';
import type { WavelengthTab } from '#readings/measurements/tier1-view';
import { ExactTimePipe } from '../../shared/pipes/exact-time.pipe.ts';
import { userNumbers } from '../../shared/user-numbers.ts';

/** Shows a tab for each wavelength, with the limit and the measured values. */
@Component({
  selector: 'app-wavelength-tabs',
  imports: [ExactTimePipe, MatTabsModule, TableComponent],
  template: `
    <mat-tab-group [mat-stretch-tabs]="false" [(selectedIndex)]="chosen" (focusChange)="chosen.set($event.index)">
      @for (tab of tabs(); track $index) {
        <mat-tab>
          <ng-template mat-tab-label>
            <span [class]="statusClass(verdictOf(tab))"></span>{{ tab.wavelength }}
          </ng-template>
        </mat-tab>
      }
    </mat-tab-group>
    <dl>
      <div>
        <dt i18n>Power Reference Time:</dt>
        <dd>{{ (tab()?.powerReferenceTime | exactTime) || '--' }}</dd>
      </div>
      <div>
        <dt i18n>Limit (dB):</dt>
        <dd>{{ number(tab()?.limitDb, limitDecimals()) }}</dd>
      </div>
    </dl>
    <kit-table
      fitRows
      [rows]="tab()?.rows ?? []"
      [columns]="columns()"
      i18n-emptyText
      emptyText="Nothing was measured."
    />
  `,
  styleUrl: '../measurement-view.scss',
})
export class WavelengthTabsComponent<Row extends { lossTestStatus?: string }> {
  readonly tabs = input.required<readonly WavelengthTab<Row>[]>();
  readonly columns = input.required<ColDef<Row>[]>();
  /** The verdict of the length. A tab shows it when none of the losses in the tab has failed. */
  readonly verdict = input<string>();
  /** Number of decimals of the limit. When absent, the limit is shown as it is stored. */
  readonly limitDecimals = input<number>();

  /** Index of the tab. A new result starts with the first one. */
  protected readonly chosen = linkedSignal({ source: this.tabs, computation: () => 0 });
  protected readonly tab = computed(() => this.tabs()[this.chosen()]);
  protected readonly number = userNumbers();
  protected readonly statusClass = statusClass;
  protected verdictOf({ rows }: WavelengthTab<Row>) {
    return rows.some(({ lossTestStatus }) => statusKind(lossTestStatus) === 'fail') ? 'FAIL' : this.verdict();
  }
}
