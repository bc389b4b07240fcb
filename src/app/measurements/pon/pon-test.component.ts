import { Component, computed, input } from '@angular/core';
import type { CDM, ClarponTest } from '#cdm';
import { ponSections, ponView } from '#readings/measurements/pon-views';
import { PonKindsComponent } from './pon-kinds.component.ts';

/** Shows loss and power of a PON, measured at one place of the line. */
@Component({
  selector: 'app-test-detail-meas-result-clarpon',
  imports: [PonKindsComponent],
  template: `<app-pon-kinds [kinds]="kinds()" [sections]="sections" />`,
})
export class TestDetailMeasurementResultClarponComponent {
  readonly detailData = input.required<CDM<ClarponTest>>();
  protected readonly kinds = computed(() => ponView(this.detailData().tests[0]));
  protected readonly sections = ponSections;
}
