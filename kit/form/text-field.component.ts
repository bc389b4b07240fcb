import { booleanAttribute, Component, input, signal } from '@angular/core';
import { FormField, type FieldTree } from '@angular/forms/signals';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { SmallButtonComponent } from '../icon/small-button.component.ts';
import { errorOf, showErrors } from './show-errors.ts';

/** A text of a form: `<kit-text-field i18n-label label="Site" [field]="fields.site" first />` */
@Component({
  selector: 'kit-text-field',
  imports: [FormField, MatFormFieldModule, MatInputModule, SmallButtonComponent],
  providers: [showErrors],
  template: `
    <mat-form-field appearance="outline" subscriptSizing="dynamic">
      <mat-label>{{ label() }}</mat-label>
      @if (rows() > 1) {
        <textarea
          matInput
          [formField]="field()"
          [rows]="rows()"
          [placeholder]="placeholder()"
          [attr.cdkFocusInitial]="first() ? '' : null"
        ></textarea>
      } @else {
        <input
          matInput
          autocomplete="off"
          [type]="isShown() ? 'text' : type()"
          [formField]="field()"
          [placeholder]="placeholder()"
          [attr.cdkFocusInitial]="first() ? '' : null"
        />
      }
      @if (type() === 'password') {
        <button
          matSuffix
          i18n-label
          label="Hide password"
          [kitIcon]="isShown() ? 'eye' : 'eye-off'"
          [attr.aria-pressed]="!isShown()"
          (click)="isShown.set(!isShown())"
        ></button>
      }
      @if (clearable() && field()().value()) {
        <button
          matSuffix
          kitIcon="x"
          type="button"
          tabindex="-1"
          i18n-label
          label="Clear"
          (click)="field()().value.set('')"
        ></button>
      }
      @if (hint()) {
        <mat-hint>{{ hint() }}</mat-hint>
      }
      <mat-error>{{ errorOf(field()) }}</mat-error>
    </mat-form-field>
  `,
  styleUrl: './field.scss',
  host: { '[style.min-height.px]': '42 + 18 * rows()' },
})
export class TextFieldComponent {
  readonly field = input.required<FieldTree<string>>();
  readonly label = input.required<string>();
  /** The field has the focus when the dialog opens. */
  readonly first = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  readonly hint = input('');
  readonly type = input<'text' | 'email' | 'password' | 'tel' | 'url'>('text');
  /** Shows a button that clears the text. */
  readonly clearable = input(false, { transform: booleanAttribute });
  /** With more than one row it is a text area, in which Enter begins a new line. */
  readonly rows = input(1);

  /** Whether the typed password is visible. */
  protected readonly isShown = signal(false);
  protected readonly errorOf = errorOf;
}
