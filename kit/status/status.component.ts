import { Component, computed, input } from '@angular/core';
import { statusClass } from './status.ts';

/** The verdict of a test: PASS with an outlined tick, FAIL with a filled disc. */
@Component({
  selector: 'kit-status',
  template: `{{ status() || '--' }}`,
  host: { '[class]': 'classes()' },
})
export class StatusComponent {
  readonly status = input<string>();
  protected readonly classes = computed(() => statusClass(this.status()));
}
