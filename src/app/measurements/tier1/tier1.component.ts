import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import type { CDM, Tier1Test } from '#cdm';
import { TableComponent } from '#kit/grid/table.component';
import { statusClass } from '#kit/status/status';
import { StatusComponent } from '#kit/status/status.component';
import { tier1Columns, tier1View } from '#readings/measurements/tier1-view';
import { DistanceConvertionPipe } from '../../shared/pipes/distance-convertion.pipe.ts';
import { ExactTimePipe } from '../../shared/pipes/exact-time.pipe.ts';
import { tableColumns } from '../../shared/reading-columns.ts';
import { userNumbers } from '../../shared/user-numbers.ts';
import { ProjectsService } from '../../state/projects.service.ts';

/** Length and losses of a link, one tab for each wavelength. */
@Component({
  selector: 'app-test-detail-meas-tier1',
  imports: [DistanceConvertionPipe, ExactTimePipe, MatTabsModule, StatusComponent, TableComponent],
  templateUrl: './tier1.component.html',
  styleUrl: '../measurement-view.scss',
})
export class TestDetailMeasTier1Component {
  readonly detailData = input.required<CDM<Tier1Test>>();

  protected readonly columns = tableColumns(tier1Columns, { fiber: 80, direction: 100, loss: 100 });
  protected readonly distanceUnits = inject(ProjectsService).getDistanceUnits;
  protected readonly view = computed(() => tier1View(this.detailData().tests[0]));
  /** A new result opens its first tab. */
  protected readonly chosen = linkedSignal({ source: this.detailData, computation: () => 0 });
  protected readonly tab = computed(() => this.view().tabs[this.chosen()]);
  private readonly number = userNumbers();
  protected readonly limit = computed(() => this.number(this.tab()?.limitDb, 2));
  protected readonly statusClass = statusClass;
}
