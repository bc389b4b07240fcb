import { Component, computed, input, signal } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import type { CDM, InspectionTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { inspectionView, zoneColumns } from '#readings/measurements/inspection-view';
import { tableColumns } from '../../shared/reading-columns.ts';
import { EndFacePictureComponent } from './end-face-picture.component.ts';

/** Verdicts and pictures of a single end face. */
@Component({
  selector: 'app-test-detail-meas-inspection',
  imports: [EndFacePictureComponent, MatCheckboxModule, TableComponent],
  templateUrl: './inspection.component.html',
  styleUrls: ['../measurement-view.scss', './inspection.component.scss'],
})
export class TestMeasurementInspectionComponent {
  readonly detailData = input.required<CDM<InspectionTest>>();

  protected readonly columns = tableColumns(zoneColumns, { name: 200 });
  protected readonly view = computed(() => inspectionView(this.detailData().tests[0]));
  protected readonly face = computed(() => this.view().endFaces[0]);
  /** Stays while other end faces are selected. */
  protected readonly hasOverlays = signal(true);
  protected readonly pictures = computed(() =>
    this.hasOverlays() ? this.face()?.overlaidPictures : this.face()?.plainPictures,
  );
}
