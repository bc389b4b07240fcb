import { Component, output } from '@angular/core';

/** The projects with their folders. */
@Component({ selector: 'app-project-nav-panel', template: '' })
export class ProjectNavPanelComponent {
  readonly collapseRequested = output<void>();
}
