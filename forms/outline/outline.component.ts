import { booleanAttribute, Component, forwardRef, input, signal } from '@angular/core';
import { PropertyView } from '../fields/property-view.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { EditedValue } from './outline-value.component.ts';
import { OutlineRowComponent } from './outline-row.component.ts';

/** A form as a compact list of titles and values. The user edits them in place, one at a time. */
@Component({
  selector: 'orvenna-dynamic-outline',
  imports: [OutlineRowComponent],
  template: `
    @if (prop(); as root) {
      <orvenna-outline-row [property]="root" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  providers: [
    { provide: PropertyView, useExisting: forwardRef(() => OutlineComponent) },
    { provide: EditedValue, useFactory: () => signal(undefined) },
  ],
})
export class OutlineComponent implements PropertyView {
  readonly prop = input<DynamicPropertyInternal>();
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
}
