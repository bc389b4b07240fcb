import { Component, computed, input } from '@angular/core';
import type { CDM, OntDetectionTest } from '#cdm';
import { ontSections, ontView } from '#readings/measurements/pon-views';
import { PonKindsComponent } from './pon-kinds.component.ts';

/** Shows the ONTs that were found on a line. */
@Component({
  selector: 'app-test-detail-meas-ont-detecton',
  imports: [PonKindsComponent],
  template: `<app-pon-kinds [kinds]="kinds()" [sections]="sections" />`,
})
export class TestDetailMeasOntDetectonComponent {
  readonly detailData = input.required<CDM<OntDetectionTest>>();
  protected readonly kinds = computed(() => ontView(this.detailData().tests[0]));
  protected readonly sections = ontSections;
}
