import { Component, computed, inject, input } from '@angular/core';
import type { CDM, Tier1Test } from '#cdm';
import { StatusComponent } from '#kit/status/status.component';
import { tier1Columns, tier1View } from '#readings/measurements/tier1-view';
import { DistanceConvertionPipe } from '../../shared/pipes/distance-convertion.pipe.ts';
import { tableColumns } from '../../shared/reading-columns.ts';
import { ProjectsService } from '../../state/projects.service.ts';
import { WavelengthTabsComponent } from './wavelength-tabs.component.ts';

/** Shows the length and the losses of a link. */
@Component({
  selector: 'app-test-detail-meas-tier1',
  imports: [DistanceConvertionPipe, StatusComponent, WavelengthTabsComponent],
  template: `
    @let shown = view();
    <dl class="sunken">
      <div>
        <dt i18n>Length:</dt>
        <dd>{{ shown.lengthKm | distanceConvertion: unit() }} ({{ unit() }})</dd>
      </div>
      <div>
        <dt i18n>Length Status:</dt>
        <dd><kit-status [status]="shown.lengthStatus" /></dd>
      </div>
    </dl>
    <app-wavelength-tabs [tabs]="shown.tabs" [verdict]="shown.lengthStatus" [columns]="columns" [limitDecimals]="2" />
  `,
  styleUrl: '../measurement-view.scss',
})
export class TestDetailMeasTier1Component {
  readonly detailData = input.required<CDM<Tier1Test>>();

  protected readonly unit = inject(ProjectsService).getDistanceUnits;
  protected readonly view = computed(() => tier1View(this.detailData().tests[0]));
  protected readonly columns = tableColumns(tier1Columns, {
    fiber: 56,
    direction: 76,
    loss: 72,
    lossMarginUpper: 88,
    lossTestStatus: 80,
    powerReference: 110,
  });
}
