import { CdkMenuBar, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component } from '@angular/core';
import { CommandMenuComponent } from '../commands/command-menu.component.ts';
import { helpMenu, projectMenu, resultsMenu, settingsMenu, utilitiesMenu } from '../commands/menus.ts';
import { ReportsMenuComponent } from '../reports-menu/reports-menu.component.ts';

/** The six menus of the projects page, and the switch between its two layouts. */
@Component({
  selector: 'app-menu-bar',
  imports: [CdkMenuBar, CdkMenuItem, CdkMenuTrigger, CommandMenuComponent, ReportsMenuComponent],
  template: `
    <div cdkMenuBar>
      @for (menu of menus; track menu) {
        <button cdkMenuItem type="button" [cdkMenuTriggerFor]="entries">{{ menu.label }}</button>
        <ng-template #entries><app-command-menu [groups]="menu.groups" /></ng-template>
        @if (menu === resultsMenu) {
          <button cdkMenuItem type="button" [cdkMenuTriggerFor]="reports" i18n>Reports</button>
          <ng-template #reports><app-reports-menu /></ng-template>
        }
      }
    </div>
  `,
  styleUrl: './menu-bar.component.scss',
})
export class MenuBarComponent {
  protected readonly resultsMenu = resultsMenu;
  protected readonly menus = [projectMenu, resultsMenu, utilitiesMenu, settingsMenu, helpMenu];
}
