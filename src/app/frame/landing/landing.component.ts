import { Component, inject } from '@angular/core';
import { OrvennaAppBodyComponent } from '#kit/frame/body.component';
import { SharedService } from '../../state/view/shared.service.ts';
import { MenuBarComponent } from '../menu-bar/menu-bar.component.ts';
import { ProjectNavToolbarComponent } from '../menu-bar/project-nav-toolbar.component.ts';
import { showLoadProgress } from './load-project-progress.component.ts';
import { NavPanelComponent } from './nav-panel.component.ts';

/** The page with the projects and their results. */
@Component({
  selector: 'app-landing',
  imports: [MenuBarComponent, NavPanelComponent, OrvennaAppBodyComponent, ProjectNavToolbarComponent],
  template: `
    <orvenna-app-body>
      <app-menu-bar />
      @if (!shared.isExpanded()) {
        <app-project-nav-toolbar />
      }
      <app-nav-panel />
    </orvenna-app-body>
  `,
  styles: 'app-nav-panel { flex: 1; }',
})
export class LandingComponent {
  protected readonly shared = inject(SharedService);

  constructor() {
    showLoadProgress();
  }
}
