import { Component, computed, input, signal } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import type { CDM, InspectionTest } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { endFaceView } from '#readings/measurements/end-face-view';
import { EndFacePictureComponent } from './end-face-picture.component.ts';
import { zoneColumns } from './inspection-columns.ts';

/** Verdicts and pictures of a single end face. */
@Component({
  selector: 'app-test-detail-meas-inspection',
  imports: [EndFacePictureComponent, MatCheckboxModule, TableComponent],
  templateUrl: './inspection.component.html',
  styleUrls: ['../measurement-view.scss', './inspection.component.scss'],
})
export class TestMeasurementInspectionComponent {
  readonly detailData = input.required<CDM<InspectionTest>>();

  protected readonly columns = zoneColumns;
  protected readonly view = computed(() => endFaceView(this.detailData().tests[0]));
  /** Stays while other end faces are selected. */
  protected readonly hasOverlays = signal(true);
  protected readonly pictures = computed(() =>
    this.hasOverlays() ? this.view().overlaidPictures : this.view().plainPictures,
  );
}
