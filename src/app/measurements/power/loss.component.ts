import { Component, computed, input } from '@angular/core';
import type { CDM, OpticalLossTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { lossColumns, lossView } from '#readings/measurements/loss-and-power-views';
import { tableColumns } from '../../shared/reading-columns.ts';

/** Shows the loss of a fibre, compared with a power reference. */
@Component({
  selector: 'app-test-detail-meas-optical-loss',
  imports: [TableComponent],
  template: `
    <kit-table fitRows [rows]="view().rows" [columns]="columns" i18n-emptyText emptyText="Nothing was measured." />
    <dl>
      <div>
        <dt i18n>Auto Lambda detected</dt>
        <dd>{{ view().autoLambdaDetected ?? '--' }}</dd>
      </div>
    </dl>
  `,
  styleUrl: '../measurement-view.scss',
})
export class TestMeasurementOpticalLossComponent {
  readonly detailData = input.required<CDM<OpticalLossTest>>();
  protected readonly view = computed(() => lossView(this.detailData().tests[0]));
  protected readonly columns = tableColumns(lossColumns, {
    wavelength: 82,
    loss: 68,
    testStatus: 70,
    referencePower: 76,
    referencePowerTime: 156,
    modulation: 80,
  });
}
