import { Component, computed, input } from '@angular/core';
import type { PropertyValidationError } from '../tree/messages.ts';

/** Shows the error of one property, without the errors of properties inside it. */
@Component({
  selector: 'orvenna-dynamic-error-description',
  template: `{{ message() }}`,
  host: { class: 'theme-color-status-fail' },
})
export class ErrorDescriptionComponent {
  readonly indexedKeyPath = input('');
  readonly validationErrors = input<readonly PropertyValidationError[]>([]);

  readonly message = computed(
    () => this.validationErrors().find(({ indexedKeyPath }) => indexedKeyPath === this.indexedKeyPath())?.message,
  );
  readonly hasError = computed(() => this.message() !== undefined);
}
