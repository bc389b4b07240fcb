import { booleanAttribute, Component, computed, forwardRef, input } from '@angular/core';
import { PropertyView } from '../fields/property-view.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { FormRowComponent } from './form-row.component.ts';

/** A form to fill in: fields side by side, records and lists in panels that fold. */
@Component({
  selector: 'orvenna-dynamic-form',
  imports: [FormRowComponent],
  template: `
    @if (prop(); as root) {
      <orvenna-form-row [property]="root" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  providers: [{ provide: PropertyView, useExisting: forwardRef(() => FormComponent) }],
  host: { '[class.controls-container]': 'isContainer()', '[class.control-item]': '!isContainer()' },
})
export class FormComponent implements PropertyView {
  readonly prop = input<DynamicPropertyInternal>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = () => false;
  protected readonly isContainer = computed(() => !!this.prop()?.isContainer() || !!this.prop()?.isArrayItem());
}
