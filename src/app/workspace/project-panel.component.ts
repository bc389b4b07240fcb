import { Component, computed, inject } from '@angular/core';
import { SplitComponent } from '#kit/split/split.component';
import { TestDetailTabsComponent } from '../detail/test-detail-tabs.component.ts';
import { TestGridPanelComponent } from '../grid/test-grid-panel.component.ts';
import { SharedService } from '../state/view/shared.service.ts';
import { ProjectInfoPanelComponent } from './project-info-panel.component.ts';

/** The path to the active project or folder, its results, and the details of the selected ones. */
@Component({
  selector: 'app-project-panel',
  imports: [ProjectInfoPanelComponent, SplitComponent, TestDetailTabsComponent, TestGridPanelComponent],
  template: `
    <app-project-info-panel />
    <kit-split
      [direction]="shared.selectedViewDirection()"
      [size]="gridSize()"
      [locked]="shared.isExpanded()"
      (sizeChange)="shared.gridSize.set($event)"
    >
      <!-- Loaded later, because these two are most of the program's code: frame and tree are shown first. -->
      <ng-container ngProjectAs="[first]">
        @defer (on immediate) {
          <app-test-grid-panel />
        }
      </ng-container>
      <ng-container ngProjectAs="[second]">
        @defer (on immediate) {
          <app-test-detail-tabs />
        }
      </ng-container>
    </kit-split>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: auto minmax(0, 1fr);
      height: 100%;
      background: var(--lum-surface);
    }
    app-test-grid-panel {
      display: block;
    }
    app-test-grid-panel,
    app-test-detail-tabs {
      height: 100%;
    }
  `,
})
export class ProjectPanelComponent {
  protected readonly shared = inject(SharedService);
  protected readonly gridSize = computed(() => {
    const { gridSize, isExpanded, selectedViewDirection } = this.shared;
    if (isExpanded()) return 0;
    // leaves room for the trace below the grid, or in the grid for the first measured values
    const defaultSize = selectedViewDirection() === 'vertical' ? 45 : 53;
    return gridSize() ?? defaultSize;
  });
}
