import { Component, DestroyRef, inject, input, type OnInit } from '@angular/core';
import { ErrorDescriptionComponent } from '../fields/error-description.component.ts';
import { ErrorIconComponent } from '../fields/error-icon.component.ts';
import { ItemButtonsComponent } from '../fields/item-buttons.component.ts';
import { PropertyButtonsComponent } from '../fields/property-buttons.component.ts';
import { registerRow } from '../fields/register-row.ts';
import type { DynamicPropertyAction } from '../tree/options.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { OutlineValueComponent } from './outline-value.component.ts';

/** Shows a property: a single value, or a record or list with everything inside. */
@Component({
  selector: 'orvenna-outline-row',
  imports: [
    ErrorDescriptionComponent,
    ErrorIconComponent,
    ItemButtonsComponent,
    OutlineValueComponent,
    PropertyButtonsComponent,
  ],
  templateUrl: './outline-row.component.html',
  styleUrl: './outline-row.component.scss',
  host: { '[class.item]': 'property().isArrayItem()' },
})
export class OutlineRowComponent implements OnInit {
  readonly property = input.required<DynamicPropertyInternal>();
  protected actions: readonly DynamicPropertyAction[] = [];
  private readonly lifetime = inject(DestroyRef);

  ngOnInit() {
    this.actions = registerRow(this.property(), this.lifetime);
  }
}
