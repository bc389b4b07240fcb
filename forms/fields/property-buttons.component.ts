import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { SmallButtonComponent } from '#kit/icon/small-button.component';
import type { DynamicPropertyAction } from '../tree/options.ts';
import type { DynamicPropertyInternal } from '../tree/property.ts';
import { clearText, isEditable, PropertyView } from './property-view.ts';

/** Buttons beside the title or field of a property: add an entry, clear, read more, and what the host adds. */
@Component({
  selector: 'orvenna-property-buttons',
  imports: [NgTemplateOutlet, SmallButtonComponent],
  template: `
    @let shown = property();
    @let isSingle = !shown.isContainer();
    <ng-template #info>
      @let description = shown.description();
      @let address = shown.extensions().infoUrl;
      @if (description || address) {
        <button kitIcon="info" [label]="description ?? ''" (click)="open(address)"></button>
      }
    </ng-template>

    <ng-container [ngTemplateOutlet]="isSingle ? info : null" />
    @if (canEdit() && !(hideWhenFull() && isFull())) {
      @if (shown.isArray()) {
        <button
          kitIcon="circle-plus"
          i18n-label
          label="Add a list item"
          [disabled]="isFull()"
          (click)="shown.addItem(); added.emit()"
        ></button>
      }
      <button
        kitIcon="x"
        [label]="clearText(shown)"
        [disabled]="!shown.hasValue()"
        (click)="shown.clearValue()"
      ></button>
    }
    <ng-container [ngTemplateOutlet]="isSingle ? null : info" />
    @for (action of visibleActions(); track action) {
      <button
        [kitIcon]="action.icon()"
        [label]="action.tooltip?.() ?? ''"
        [class]="action.buttonClass?.()"
        [class.always]="action.visible?.() === 'always'"
        [hidden]="action.visible?.() === false"
        [disabled]="!canEdit() || action.enabled?.() === false"
        (click)="action.action?.()"
      ></button>
    }
  `,
  // a click on a button must not fold the panel whose title it is in
  host: { '(click)': '$event.stopPropagation()', '(keydown)': '$event.stopPropagation()' },
  styles: `
    :host {
      display: inline-flex;
    }
  `,
})
export class PropertyButtonsComponent {
  readonly property = input.required<DynamicPropertyInternal>();
  readonly actions = input<readonly DynamicPropertyAction[]>([]);
  /** Hides the buttons for adding and clearing while a list is full. */
  readonly hideWhenFull = input(false, { transform: booleanAttribute });
  readonly added = output<void>();

  private readonly view = inject(PropertyView);
  protected readonly canEdit = computed(() => isEditable(this.view, this.property()));
  protected readonly isFull = computed(() => this.property().isArray() && !this.property().canAddItem());
  protected readonly visibleActions = computed(() => {
    const isReadonly = this.view.readonly() || this.property().readonly();
    return isReadonly ? this.actions().filter((action) => action.showOnReadonly?.()) : this.actions();
  });
  protected readonly clearText = clearText;

  protected open(address: string | undefined) {
    if (address) window.open(address, '_blank', 'noopener');
  }
}
