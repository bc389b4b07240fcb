import { booleanAttribute, Component, computed, input } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { IconComponent } from '#kit/icon/icon.component';
import type { PropertyValidationError } from '../tree/messages.ts';

/** Marks a title when something is wrong with its property or inside it. The tooltip says what. */
@Component({
  selector: 'orvenna-dynamic-error-icon',
  imports: [IconComponent, MatTooltip],
  template: `
    @if (hasError() && (indexedKeyPath() || !hideEmptyPath())) {
      <orvenna-icon
        class="theme-color-status-fail"
        icon="circle-alert"
        size="xsmall"
        matTooltipClass="lines"
        [matTooltip]="tooltipText()"
      />
    }
  `,
})
export class ErrorIconComponent {
  readonly indexedKeyPath = input('');
  readonly validationErrors = input<readonly PropertyValidationError[]>([]);
  readonly pathSeparator = input(' ▶ ');
  readonly hideEmptyPath = input(true, { transform: booleanAttribute });
  readonly displayBasePath = input('');

  readonly hasError = computed(() => {
    const path = this.indexedKeyPath();
    return this.validationErrors().some(
      ({ indexedKeyPath: failing }) =>
        !path || failing === path || failing.startsWith(`${path}.`) || failing.startsWith(`${path}[`),
    );
  });
  /** One line for each error, with the titles from this property down to the one that is wrong. */
  readonly tooltipText = computed(() => {
    const above = this.indexedKeyPath().split('.').length - 1;
    const base = this.displayBasePath() ? [this.displayBasePath()] : [];
    return this.validationErrors()
      .map(({ title, message }) => `${[...base, ...title].slice(above).join(this.pathSeparator())} : ${message}`)
      .join('\n');
  });
}
