import { Component, computed, input } from '@angular/core';
import type { CDM, InspectionTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { inspectionView, zoneColumns } from '#readings/measurements/inspection-view';
import { tableColumns } from '../../shared/reading-columns.ts';
import { EndFacePicturesComponent } from './end-face-pictures.component.ts';
import { InspectionSettingsComponent } from './inspection-settings.component.ts';

/** Shows the verdicts and pictures of a single end face. */
@Component({
  selector: 'app-test-detail-meas-inspection',
  imports: [EndFacePicturesComponent, InspectionSettingsComponent, TableComponent],
  template: `
    @let shown = view();
    <app-inspection-settings [view]="shown" />
    <kit-table
      fitRows
      [rows]="shown.endFaces[0]?.zones ?? []"
      [columns]="columns"
      i18n-emptyText
      emptyText="No zones were analyzed."
    />
    <app-end-face-pictures [face]="shown.endFaces[0]" />
  `,
})
export class TestMeasurementInspectionComponent {
  readonly detailData = input.required<CDM<InspectionTest>>();
  protected readonly view = computed(() => inspectionView(this.detailData().tests[0]));
  protected readonly columns = tableColumns(zoneColumns, { name: 200 });
}
