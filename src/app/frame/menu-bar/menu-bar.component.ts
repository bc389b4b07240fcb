import { CdkMenuBar, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, inject, resource } from '@angular/core';
import type { ReportMenuItem } from '#bridge/api';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import { ApiBridgeService } from '../../state/bridge.ts';
import { SharedService } from '../../state/view/shared.service.ts';
import { Commands } from '../../commands/commands.ts';
import { CommandMenuComponent } from '../../commands/command-menu.component.ts';
import {
  helpMenu,
  projectMenu,
  reportsMenu,
  resultsMenu,
  settingsMenu,
  sourceFilesGroup,
  utilitiesMenu,
  type Menu,
} from '../../commands/menus.ts';
import { NativeMenuService } from './native-menu.service.ts';
import { ReportsCatalogue } from './reports-catalogue.ts';

/** The six menus of the projects page, and the switch between its two layouts. */
@Component({
  selector: 'app-menu-bar',
  imports: [CdkMenuBar, CdkMenuItem, CdkMenuTrigger, CommandMenuComponent, SmallButtonComponent],
  template: `
    <div cdkMenuBar #bar="cdkMenuBar" (focus)="rememberFocus($event)" (focusin)="rememberFocus($event)">
      @for (menu of menus; track menu) {
        <!-- also moves the focus when a menu opens because the pointer is over its title -->
        <button
          cdkMenuItem
          #title="cdkMenuItem"
          type="button"
          [cdkMenuTriggerFor]="entries"
          (cdkMenuOpened)="bar.setActiveMenuItem(title)"
          (keydown.escape)="leave(title)"
        >
          {{ menu.label }}
        </button>
        <ng-template #entries><app-command-menu [groups]="groups(menu)" (chosen)="restoreFocus()" /></ng-template>
      }
    </div>
    @if (!shared.isExpanded()) {
      <div class="layout" role="group" i18n-aria-label aria-label="Layout">
        @for (layout of layouts; track layout.direction) {
          @let isActive = layout.direction === shared.selectedViewDirection();
          <button
            [kitIcon]="layout.icon"
            [label]="layout.label"
            [class.active-view]="isActive"
            [attr.aria-pressed]="isActive"
            (click)="shared.selectedViewDirection.set(layout.direction)"
          ></button>
        }
      </div>
    }
  `,
  styleUrl: './menu-bar.component.scss',
})
export class MenuBarComponent {
  protected readonly shared = inject(SharedService);
  protected readonly menus = [projectMenu, resultsMenu, reportsMenu, utilitiesMenu, settingsMenu, helpMenu];
  protected readonly layouts = [
    { direction: 'horizontal', label: $localize`Side by side`, icon: 'columns-2' },
    { direction: 'vertical', label: $localize`Stacked`, icon: 'rows-2' },
  ] as const;

  private readonly commands = inject(Commands);
  private readonly api = inject(ApiBridgeService);
  private readonly reports = inject(ReportsCatalogue).entries;
  private readonly showExportBinaries = resource({
    loader: () => this.api.getUserSetting('exportBinaries', false),
    defaultValue: false,
  });

  /** The element that had the focus before the menus. It gets the focus back when the user leaves them. */
  private focusedBefore?: HTMLElement;

  constructor() {
    inject(NativeMenuService); // starts to listen to the system's menu
  }

  /** Opens the dialog for the summary report as CSV. */
  exportToCSV = () =>
    this.commands.run('report-item', { reportName: 'summaryReportCsv' } satisfies Partial<ReportMenuItem>);

  protected rememberFocus({ relatedTarget }: FocusEvent) {
    const isOutside = relatedTarget instanceof HTMLElement && !relatedTarget.closest('[cdkMenuBar], .lum-menu');
    if (isOutside) this.focusedBefore = relatedTarget;
  }

  /** Escape leaves the menu bar only when no menu is open. Otherwise it closes the open menu. */
  protected leave(title: CdkMenuItem) {
    if (!title.isMenuOpen()) this.restoreFocus();
  }

  /** Waits until the menu has closed, because closing moves the focus to the menu's title. */
  protected restoreFocus() {
    queueMicrotask(() => this.focusedBefore?.focus());
  }

  protected groups(menu: Menu) {
    if (menu === reportsMenu) return this.reports();
    const withSources = menu === resultsMenu && this.showExportBinaries.hasValue() && this.showExportBinaries.value();
    return withSources ? [...menu.groups, sourceFilesGroup] : menu.groups;
  }
}
