import { Component, input } from '@angular/core';
import type { IconName } from '#kit/icon/icons';
import { IconButtonComponent } from '../../shared/icon-button.component.ts';

/** A command of a page, with its button in the bar. */
export interface PageCommand {
  readonly icon: IconName;
  readonly label: string;
  readonly tooltip?: string;
  /** The key that runs the command while the list has the focus. */
  readonly key?: 'Delete' | 'F2';
  /** Returns why the command can't run now, for the tooltip of the disabled button. */
  whyDisabled?(): string | undefined;
  run(): unknown;
}

/** The heading of a page, and buttons for its commands. */
@Component({
  selector: 'app-common-menu-bar',
  imports: [IconButtonComponent],
  template: `
    <h1>{{ heading() }}</h1>
    <div role="toolbar" [attr.aria-label]="heading()">
      @for (command of commands(); track command) {
        @let why = command.whyDisabled?.();
        <app-icon-button
          [icon]="command.icon"
          [label]="command.label"
          [tooltipText]="why ?? command.tooltip ?? command.label"
          [disabled]="why !== undefined"
          (iconClick)="command.run()"
        />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--lum-6);
      padding: 2px var(--lum-1) 2px var(--lum-3);
      border-bottom: 1px solid var(--lum-line);
    }
    h1 {
      margin: 0;
      font: var(--lum-display);
    }
    div {
      display: flex;
    }
  `,
})
export class CommonMenuBarComponent {
  readonly heading = input.required<string>();
  readonly commands = input.required<readonly PageCommand[]>();
}
