import { Component, computed, input } from '@angular/core';
import type { PropertyValidationError } from '../tree/messages.ts';

/** Says what is wrong with a property itself. */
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
