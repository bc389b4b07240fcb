import { Component, computed, inject, input } from '@angular/core';
import type { CDM, Tier1MpoReferenceTest, Tier1MpoTest } from '#cdm';
import { StatusComponent } from '#kit/status/status.component';
import { tier1MpoColumns, tier1MpoView } from '#readings/measurements/tier1-mpo-view';
import { DistanceConvertionPipe } from '../../shared/pipes/distance-convertion.pipe.ts';
import { tableColumns } from '../../shared/reading-columns.ts';
import { ProjectsService } from '../../state/projects.service.ts';
import { WavelengthTabsComponent } from './wavelength-tabs.component.ts';

/** Shows the losses and the polarity of a link with several fibres, or a reference measurement for such links. */
@Component({
  selector: 'app-test-detail-meas-tier1-mpo',
  imports: [DistanceConvertionPipe, StatusComponent, WavelengthTabsComponent],
  templateUrl: './tier1-mpo.component.html',
  styleUrl: '../measurement-view.scss',
})
export class TestDetailMeasTier1MpoComponent {
  readonly detailData = input.required<CDM<Tier1MpoTest | Tier1MpoReferenceTest>>();

  protected readonly unit = inject(ProjectsService).getDistanceUnits;
  protected readonly view = computed(() => tier1MpoView(this.detailData()));
  protected readonly columns = tableColumns(tier1MpoColumns, {
    fiberNumberLocal: 56,
    fiberNumberRemote: 66,
    loss: 72,
    lossMarginUpper: 88,
    lossTestStatus: 80,
    powerReference: 110,
  });
}
