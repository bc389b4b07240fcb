import { Component, computed, inject, input } from '@angular/core';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { clearText, isEditable, PropertyView } from './property-view.ts';

/** Buttons to remove, move and clear an entry of a list. */
@Component({
  selector: 'orvenna-item-buttons',
  imports: [SmallButtonComponent],
  template: `
    @let shown = item();
    @if (canEdit()) {
      <button
        kitIcon="trash-2"
        i18n-label
        label="Remove list item"
        [disabled]="!shown.canRemove()"
        (click)="shown.remove()"
      ></button>
      <button
        kitIcon="arrow-down"
        i18n-label
        label="Move down in list"
        [disabled]="!shown.canMove(index() + 1)"
        (click)="shown.move(index() + 1)"
      ></button>
      <button
        kitIcon="arrow-up"
        i18n-label
        label="Move up in list"
        [disabled]="!shown.canMove(index() - 1)"
        (click)="shown.move(index() - 1)"
      ></button>
      @if (shown.isContainer()) {
        <button
          kitIcon="x"
          [label]="clearText(shown)"
          [disabled]="!shown.hasValue()"
          (click)="shown.clearValue()"
        ></button>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
    }
  `,
})
export class ItemButtonsComponent {
  readonly item = input.required<DynamicPropertyInternal>();
  private readonly view = inject(PropertyView);
  protected readonly canEdit = computed(() => isEditable(this.view, this.item()));
  protected readonly index = computed(() => Number(this.item().key()));
  protected readonly clearText = clearText;
}
