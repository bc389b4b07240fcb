import { Component, input } from '@angular/core';
import type { CDM, Tier1Test } from '#cdm';

@Component({ selector: 'app-test-detail-meas-tier1', template: '' })
export class TestDetailMeasTier1Component {
  readonly detailData = input.required<CDM<Tier1Test>>();
}
