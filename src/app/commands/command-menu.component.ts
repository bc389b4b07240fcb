import { CdkMenu, CdkMenuItem } from '@angular/cdk/menu';
import { Component, inject, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { IconComponent } from '#kit/icon/icon.component';
import { commandTable, type CommandId } from './command-table.ts';
import { Commands } from './commands.ts';

/**
 * A drop-down or context menu of commands. It stands in a template that a trigger opens:
 * `<ng-template #menu><app-command-menu [groups]="groups" /></ng-template>`
 */
@Component({
  selector: 'app-command-menu',
  imports: [CdkMenu, CdkMenuItem, IconComponent, MatTooltip],
  template: `
    <div cdkMenu class="lum-menu" (mousedown)="$event.preventDefault()">
      @for (group of groups(); track $index) {
        @for (id of group; track id) {
          @let command = commandTable[id];
          @let why = commands.whyDisabled(id);
          <button
            cdkMenuItem
            type="button"
            [cdkMenuItemDisabled]="why !== undefined"
            [matTooltip]="why"
            matTooltipPosition="right"
            (cdkMenuItemTriggered)="choose(id)"
          >
            <orvenna-icon [icon]="command.icon" />{{ command.label }}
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
  readonly groups = input.required<readonly (readonly CommandId[])[]>();
  /** A command follows as soon as the menu has closed. */
  readonly chosen = output<void>();
  protected readonly commands = inject(Commands);
  protected readonly commandTable = commandTable;

  protected choose(id: CommandId) {
    this.chosen.emit();
    queueMicrotask(() => this.commands.run(id)); // a dialog gives the focus back to what has it now, not to this entry
  }
}
