import { Component, input } from '@angular/core';
import type { IconName } from '#kit/icon/icons';
import { IconButtonComponent } from '../../shared/icon-button.component.ts';

/** A button of the bar. */
export interface PageCommand {
  readonly icon: IconName;
  readonly label: string;
  readonly tooltip?: string;
  /** Does the same in the list. */
  readonly key?: 'Delete' | 'F2';
  /** Why it can't run now: its tooltip says it. */
  whyDisabled?(): string | undefined;
  run(): unknown;
}

/** The name of a page and what can be done there. */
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
