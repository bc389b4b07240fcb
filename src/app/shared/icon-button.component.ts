import { Component, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { IconComponent } from '#kit/icon/icon.component';
import type { IconDescriptor } from '#kit/icon/icon-descriptor';
import type { IconName } from '#kit/icon/icons';

/**
 * A button of a toolbar, with an icon above its caption. While it is disabled, its tooltip can still say why. A double
 * click counts as one click.
 */
@Component({
  selector: 'app-icon-button',
  imports: [IconComponent, MatTooltip],
  template: `
    <button
      type="button"
      [attr.aria-disabled]="disabled() || null"
      [attr.aria-label]="label() ? null : tooltipText()"
      [matTooltip]="tooltipText()"
      (click)="click($event)"
    >
      <orvenna-icon [icon]="icon()" size="large" />
      {{ label() }}
    </button>
  `,
  styles: `
    button {
      display: grid;
      place-items: center;
      align-content: center;
      gap: 2px;
      height: 42px;
      min-width: 58px;
      padding: 0 var(--lum-2);
      border-radius: var(--lum-radius);
      font: var(--lum-tiny);
      white-space: nowrap;
    }
    button:hover {
      background: var(--lum-hover);
    }
    button[aria-disabled] {
      background: none;
      color: var(--lum-text-3);
      cursor: not-allowed;
    }
  `,
})
export class IconButtonComponent {
  readonly icon = input<IconName | IconDescriptor>();
  readonly label = input('');
  readonly tooltipText = input('');
  readonly disabled = input(false);
  readonly iconClick = output<Event>();

  protected click(event: MouseEvent) {
    const isRepeated = event.detail > 1; // the second click of a double click
    if (!this.disabled() && !isRepeated) this.iconClick.emit(event);
  }
}
