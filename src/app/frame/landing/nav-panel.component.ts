import { afterNextRender, Component, computed, inject, Injector, viewChild } from '@angular/core';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { SplitComponent } from '#kit/split/split.component';
import { SharedService } from '../../state/view/shared.service.ts';
import { ProjectNavPanelComponent } from '../../workspace/project-nav-panel.component.ts';
import { ProjectPanelComponent } from '../../workspace/project-panel.component.ts';

/** The tree of projects, with the active project beside it. Users can collapse the tree. Maximised details hide it. */
@Component({
  selector: 'app-nav-panel',
  imports: [SmallButtonComponent, ProjectNavPanelComponent, ProjectPanelComponent, SplitComponent],
  template: `
    @if (shared.isNavigationCollapsed() && !shared.isExpanded()) {
      <button
        kitIcon="chevrons-right"
        i18n-label
        label="Expand panel"
        matTooltipPosition="right"
        (click)="togglePanelCollapse()"
      ></button>
    }
    <kit-split
      [size]="treeSize()"
      [min]="10"
      [max]="50"
      [locked]="shared.isExpanded()"
      (sizeChange)="shared.navigationSize.set($event)"
    >
      <app-project-nav-panel first (collapseRequested)="togglePanelCollapse()" />
      <app-project-panel second />
    </kit-split>
  `,
  styles: `
    :host {
      display: flex;
      min-height: 0;
    }
    kit-split {
      --first-least: 180px; /* keeps the names of folders readable in narrow windows */
      flex: 1;
    }
    app-project-nav-panel {
      display: block;
      height: 100%;
    }
    button {
      align-content: start;
      width: 27px;
      height: auto;
      padding: 6px 0;
      border-right: 1px solid var(--lum-line);
      border-radius: 0;
    }
  `,
})
export class NavPanelComponent {
  protected readonly shared = inject(SharedService);
  protected readonly treeSize = computed(() =>
    this.shared.isExpanded() || this.shared.isNavigationCollapsed() ? 0 : this.shared.navigationSize(),
  );

  private readonly tree = viewChild.required(ProjectNavPanelComponent);
  private readonly expandButton = viewChild(SmallButtonComponent);
  private readonly injector = inject(Injector);

  /** The button that had the focus disappears, so the focus moves to what replaces it. */
  protected togglePanelCollapse() {
    this.shared.isNavigationCollapsed.update((collapsed) => !collapsed);
    afterNextRender(() => (this.expandButton() ?? this.tree()).focus(), { injector: this.injector });
  }
}
