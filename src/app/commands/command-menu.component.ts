import { CdkMenu, CdkMenuItem } from '@angular/cdk/menu';
import { Component, computed, inject, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { IconComponent } from '#kit/icon/icon.component';
import { commandTable } from './command-table.ts';
import { Commands } from './commands.ts';
import type { Menu, MenuEntry } from './menus.ts';

const withDetails = (entry: MenuEntry) =>
  typeof entry === 'string' ? { id: entry, args: [], ...commandTable[entry] } : { ...commandTable[entry.id], ...entry };

/**
 * A drop-down or context menu of commands. Put it into a template, which the trigger opens:
 * `<ng-template #menu><app-command-menu [groups]="groups" /></ng-template>`
 */
@Component({
  selector: 'app-command-menu',
  imports: [CdkMenu, CdkMenuItem, IconComponent, MatTooltip],
  template: `
    <div cdkMenu class="lum-menu" (mousedown)="$event.preventDefault()">
      @for (group of detailedGroups(); track $index) {
        @for (entry of group; track entry.label) {
          @let why = commands.whyDisabled(entry.id);
          <button
            cdkMenuItem
            type="button"
            [cdkMenuItemDisabled]="why !== undefined"
            [matTooltip]="why"
            matTooltipPosition="right"
            (cdkMenuItemTriggered)="choose(entry)"
          >
            <orvenna-icon [icon]="entry.icon" />{{ entry.label }}
          </button>
        }
        @if (!$last) {
          <hr />
        }
      }
    </div>
  `,
})
export class CommandMenuComponent {
  readonly groups = input.required<Menu['groups']>();
  /** Emitted when the user has chosen an entry, just before its command runs. */
  readonly chosen = output<void>();
  protected readonly commands = inject(Commands);
  protected readonly detailedGroups = computed(() => this.groups().map((group) => group.map(withDetails)));

  protected choose({ id, args }: ReturnType<typeof withDetails>) {
    this.chosen.emit();
    // Waits until the menu is closed. Otherwise a dialog would return the focus to this entry, which is gone by then.
    queueMicrotask(() => this.commands.run(id, ...args));
  }
}
