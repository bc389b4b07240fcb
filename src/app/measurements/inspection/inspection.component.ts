import { Component, input } from '@angular/core';
import type { CDM, InspectionTest } from '#cdm';

@Component({ selector: 'app-test-detail-meas-inspection', template: '' })
export class TestMeasurementInspectionComponent {
  readonly detailData = input.required<CDM<InspectionTest>>();
}
