import { Component } from '@angular/core';
import { OrvennaAppBodyComponent } from '#kit/frame/body.component';
import { MenuBarComponent } from '../menu-bar/menu-bar.component.ts';
import { ProjectNavToolbarComponent } from '../menu-bar/project-nav-toolbar.component.ts';

@Component({
  selector: 'app-landing',
  imports: [MenuBarComponent, OrvennaAppBodyComponent, ProjectNavToolbarComponent],
  template: `
    <orvenna-app-body>
      <app-menu-bar />
      <app-project-nav-toolbar />
    </orvenna-app-body>
  `,
})
export class LandingComponent {}
