import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltip } from '@angular/material/tooltip';
import type { CDM } from '#cdm';
import { IconComponent } from '#kit/icon/icon.component';
import { BusyBarComponent } from '#kit/notice/busy-bar.component';
import { ErrorLineComponent } from '#kit/notice/error-line.component';
import { TestConfigurationComponent } from '../configuration/test-configuration.component.ts';
import { TestInstrumentComponent } from '../configuration/test-instrument.component.ts';
import { ProjectsService } from '../state/projects.service.ts';
import { AutoFitHeightDirective } from './auto-fit-height.directive.ts';
import { summarize } from './summary/summarize.ts';
import { TestDetailSummaryComponent } from './summary/test-detail-summary.component.ts';
import { TestDetailMeasurementInfoComponent } from './test-detail-measurement-info.component.ts';
import { TestDetailMeasurementTitleComponent } from './test-detail-measurement-title.component.ts';
import { TestDetailPanelComponent } from './test-detail-panel.component.ts';

/** Shows the details of the selected result, or a summary of several selected results. */
@Component({
  selector: 'app-test-detail-tabs',
  imports: [
    AutoFitHeightDirective,
    BusyBarComponent,
    DecimalPipe,
    ErrorLineComponent,
    IconComponent,
    MatTabsModule,
    MatTooltip,
    TestConfigurationComponent,
    TestDetailMeasurementInfoComponent,
    TestDetailMeasurementTitleComponent,
    TestDetailPanelComponent,
    TestDetailSummaryComponent,
    TestInstrumentComponent,
  ],
  templateUrl: './test-detail-tabs.component.html',
  styleUrl: './test-detail-tabs.component.scss',
})
export class TestDetailTabsComponent {
  protected readonly projects = inject(ProjectsService);
  protected readonly document = shownDocument(this.projects);
  protected readonly rowStatus = computed(() => this.projects.findRow(this.document()?._docId ?? '')?.Status);
  /** The summary of several selected results. Absent while the user looks at one of them. */
  protected readonly summary = computed(() => {
    const { selectedRows, shownIndex } = this.projects;
    return selectedRows().length > 1 && shownIndex() < 0 ? summarize(selectedRows()) : undefined;
  });
  protected readonly tabs = [
    { icon: 'gauge', label: $localize`Measurements`, tooltip: $localize`Measurements Detail Tab` },
    { icon: 'settings', label: $localize`Configuration`, tooltip: $localize`Configuration Detail Tab` },
    { icon: 'smartphone', label: $localize`Instrument`, tooltip: $localize`Instrument Detail Tab` },
  ] as const;
  /** Index of the tab. It stays when the user selects another result. */
  protected readonly chosenTab = signal(0);
}

type Selection = Pick<ProjectsService, 'selectedRows' | 'selectedResult' | 'resultFailure' | 'shownIndex'>;

/** Returns the document that the details show. It stays until the next one is loaded, so that nothing flickers. */
function shownDocument({ selectedRows, selectedResult, resultFailure, shownIndex }: Selection) {
  const isOneShown = computed(() => selectedRows().length === 1 || (selectedRows().length > 1 && shownIndex() >= 0));
  return linkedSignal<{ isShown: boolean; loaded?: CDM }, CDM | undefined>({
    source: () => ({ isShown: isOneShown() && !resultFailure(), loaded: selectedResult() }),
    computation: ({ isShown, loaded }, previous) => (isShown ? (loaded ?? previous?.value) : undefined),
  }).asReadonly();
}
