import { Component, computed, inject, input } from '@angular/core';
import type { CDM, PowerMeterTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { powerView } from '#readings/measurements/loss-and-power-views';
import { tableColumns } from '../../shared/reading-columns.ts';
import { ProjectsService } from '../../state/projects.service.ts';

/** Shows the values of a power meter in the unit of the project. */
@Component({
  selector: 'app-test-detail-meas-result-optical-power',
  imports: [TableComponent],
  template: `<kit-table
    fitRows
    [rows]="view().rows"
    [columns]="columns()"
    i18n-emptyText
    emptyText="Nothing was measured."
  />`,
})
export class TestDetailMeasurementResultOpticalPowerComponent {
  readonly detailData = input.required<CDM<PowerMeterTest>>();
  private readonly unit = inject(ProjectsService).getLevelUnits;
  protected readonly view = computed(() => powerView(this.detailData().tests[0], this.unit()));
  protected readonly columns = computed(() =>
    tableColumns(this.view().columns, {
      wavelengthNm: 82,
      absoluteTestStatus: 82,
      relativePowerdB: 92,
      absolutePowerpW: 112,
      absolutePowerdBm: 92,
      lowerLimitDbm: 78,
      upperLimitDbm: 78,
      modulation: 78,
    }),
  );
}
