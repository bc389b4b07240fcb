import { Component, computed, input } from '@angular/core';
import type { CDM, OpticalPowerMpoTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { mpoPowerColumns, mpoPowerView } from '#readings/measurements/loss-and-power-views';
import { tableColumns } from '../../shared/reading-columns.ts';

/** Shows the power on each fibre of a connector. */
@Component({
  selector: 'app-test-detail-meas-optical-power-mpo',
  imports: [TableComponent],
  template: `<kit-table
    fitRows
    [rows]="view().rows"
    [columns]="columns"
    i18n-emptyText
    emptyText="Nothing was measured."
  />`,
})
export class TestDetailMeasOpticalPowerMpoComponent {
  readonly detailData = input.required<CDM<OpticalPowerMpoTest>>();
  protected readonly view = computed(() => mpoPowerView(this.detailData().tests[0]));
  protected readonly columns = tableColumns(mpoPowerColumns, {
    fiberNumber: 100,
    power: 100,
    powerTestStatus: 120,
    signalStatus: 120,
  });
}
