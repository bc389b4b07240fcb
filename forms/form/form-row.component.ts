import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { IconComponent } from '#kit/icon/icon.component';
import { ErrorDescriptionComponent } from '../fields/error-description.component.ts';
import { ErrorIconComponent } from '../fields/error-icon.component.ts';
import { ItemButtonsComponent } from '../fields/item-buttons.component.ts';
import { PropertyButtonsComponent } from '../fields/property-buttons.component.ts';
import { DynamicPropertyInputComponent } from '../fields/property-input.component.ts';
import { PropertyView } from '../fields/property-view.ts';
import { registerRow } from '../fields/register-row.ts';
import type { DynamicPropertyAction } from '../tree/options.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';

/** Shows a property: a field, or a record or list with everything inside. */
@Component({
  selector: 'orvenna-form-row',
  imports: [
    DynamicPropertyInputComponent,
    ErrorDescriptionComponent,
    ErrorIconComponent,
    IconComponent,
    ItemButtonsComponent,
    NgTemplateOutlet,
    PropertyButtonsComponent,
  ],
  templateUrl: './form-row.component.html',
  styleUrl: './form-row.component.scss',
  host: {
    '[class.wide]': 'isPanel() || property().isArrayItem()',
    '(pointerenter)': 'wasActive.set(true)',
    '(focusin)': 'wasActive.set(true)',
    '(contentvisibilityautostatechange)': 'onVisibilityChange($event)',
  },
})
export class FormRowComponent implements OnInit {
  readonly property = input.required<DynamicPropertyInternal>();
  protected readonly view = inject(PropertyView);
  protected actions: readonly DynamicPropertyAction[] = [];
  private readonly lifetime = inject(DestroyRef);
  /**
   * Whether the pointer or the keyboard has reached this row. The buttons of a field are created only then, unless one
   * of them is always visible.
   */
  protected readonly wasActive = signal(false);
  protected readonly hasButtons = () =>
    this.wasActive() || this.actions.some((action) => action.visible?.() === 'always');
  /** The root and the records in a list show their members without a panel. */
  protected readonly isPanel = computed(() => {
    const shown = this.property();
    return shown.isArray() || (shown.isContainer() && !shown.isRoot() && !shown.isArrayItem());
  });

  /** The contents of a record or list are created when it first comes near the visible part of the form. */
  protected readonly wasVisible = signal(!('ContentVisibilityAutoStateChangeEvent' in globalThis));
  protected onVisibilityChange(event: Event) {
    if (!(event as ContentVisibilityAutoStateChangeEvent).skipped) this.wasVisible.set(true);
  }

  ngOnInit() {
    this.actions = registerRow(this.property(), this.lifetime);
  }
}
