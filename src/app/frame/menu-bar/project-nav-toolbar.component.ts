import { Component, inject, Service, signal } from '@angular/core';
import { commandTable } from '../../commands/command-table.ts';
import { Commands } from '../../commands/commands.ts';
import { toolbar } from '../../commands/menus.ts';
import { IconButtonComponent } from '../../shared/icon-button.component.ts';

const HINT_SHOWN_MS = 4000;

/** Points newcomers to the import commands, once after each start. */
@Service()
class ImportHint {
  private readonly shown = signal(true);
  readonly isShown = this.shown.asReadonly();

  constructor() {
    setTimeout(() => this.shown.set(false), HINT_SHOWN_MS);
  }
}

/** The most used commands: at the left those for the project, at the right those that import results. */
@Component({
  selector: 'app-project-nav-toolbar',
  imports: [IconButtonComponent],
  template: `
    @for (group of [toolbar.project, toolbar.results]; track $index) {
      <div>
        @if (group === toolbar.results && hint.isShown() && commands.whyDisabled('test-import-file') === undefined) {
          <span class="hint" i18n>Import test results here →</span>
        }
        @for (id of group; track id) {
          @let command = commandTable[id];
          @let why = commands.whyDisabled(id);
          <app-icon-button
            [icon]="command.icon"
            [label]="command.caption ?? command.label"
            [tooltipText]="why ?? command.tooltip ?? ''"
            [disabled]="why !== undefined"
            (iconClick)="commands.run(id)"
          />
        }
      </div>
    }
  `,
  host: { role: 'toolbar', '[attr.aria-label]': 'label' },
  styles: `
    :host {
      display: flex;
      justify-content: space-between;
      padding: 0 var(--lum-1) 4px;
      border-bottom: 1px solid var(--lum-line);
    }
    div {
      display: flex;
      align-items: center;
    }
    .hint {
      padding-right: var(--lum-2);
      color: var(--lum-text-2);
    }
  `,
})
export class ProjectNavToolbarComponent {
  protected readonly label = $localize`Tools`;
  protected readonly toolbar = toolbar;
  protected readonly commands = inject(Commands);
  protected readonly hint = inject(ImportHint);
  protected readonly commandTable = commandTable;
}
