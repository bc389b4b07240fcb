import { Component, computed, input } from '@angular/core';
import type { CDM, CombinedTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { StatusComponent } from '#kit/status/status.component';
import { combinedView, lossAndReturnColumns } from '#readings/measurements/combined-view';
import { tableColumns } from '../shared/reading-columns.ts';
import { OtdrTabsComponent } from './otdr-tabs.component.ts';

/** Shows an OTDR test and a loss test of the same fibre, which are stored as one result. */
@Component({
  selector: 'app-test-detail-meas-rvln',
  imports: [OtdrTabsComponent, StatusComponent, TableComponent],
  template: `
    @let shown = view();
    <app-otdr-tabs
      [detailData]="detailData()"
      [hasTraces]="shown.hasOtdr"
      [traceVerdict]="shown.otdrVerdict"
      [losses]="shown.hasIlOrl ? losses : undefined"
    />
    <ng-template #losses>
      <p>
        <b i18n>IL/ORL Status:</b>
        @if (shown.ilOrlVerdict) {
          <kit-status [status]="shown.ilOrlVerdict" />
        }
      </p>
      <kit-table [rows]="shown.rows" [columns]="columns" i18n-emptyText emptyText="Nothing was measured." />
    </ng-template>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }
    p {
      flex: none;
      display: flex;
      gap: var(--lum-2);
      margin: 0;
      padding: 6px var(--lum-3);
    }
    b {
      color: var(--lum-text-2);
      font-weight: inherit;
    }
    kit-table {
      flex: 1;
    }
  `,
})
export class TestDetailMeasRvlnComponent {
  readonly detailData = input.required<CDM<CombinedTest>>();
  protected readonly view = computed(() => combinedView(this.detailData()));
  protected readonly columns = tableColumns(lossAndReturnColumns, {
    wavelengthNm: 84,
    linkLossAtoBDb: 74,
    linkLossBtoADb: 74,
    averageLossDb: 76,
    linkOrlADb: 57,
    linkOrlBDb: 57,
    worstOrl: 74,
  });
}
