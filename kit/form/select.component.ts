import { booleanAttribute, Component, input } from '@angular/core';
import { FormField, type FieldTree } from '@angular/forms/signals';
import { MATERIAL_ANIMATIONS } from '@angular/material/core';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatSelectModule } from '@angular/material/select';
import { errorOf, showErrors } from './show-errors.ts';

export interface Choice {
  readonly value: string;
  readonly text: string;
}

/**
 * A field to choose one of several texts:
 * `<kit-select i18n-label label="Language" [field]="fields.language" [choices]="languages" />`
 */
@Component({
  selector: 'kit-select',
  imports: [FormField, MatFormFieldModule, MatSelectModule],
  // while a list closes with an animation, the layer behind it swallows the next click
  providers: [showErrors, { provide: MATERIAL_ANIMATIONS, useValue: { animationsDisabled: true } }],
  template: `
    <mat-form-field appearance="outline" subscriptSizing="dynamic">
      <mat-label>{{ label() }}</mat-label>
      <mat-select [formField]="field()" [placeholder]="placeholder()" [attr.cdkFocusInitial]="first() ? '' : null">
        @for (choice of choices(); track choice.value) {
          <mat-option [value]="choice.value">{{ choice.text }}</mat-option>
        }
      </mat-select>
      @if (hint()) {
        <mat-hint>{{ hint() }}</mat-hint>
      }
      <mat-error>{{ errorOf(field()) }}</mat-error>
    </mat-form-field>
  `,
  styleUrl: './field.scss',
})
export class SelectComponent {
  /** If the value is not among the choices, none is shown, and the value stays until the user chooses one. */
  readonly field = input.required<FieldTree<string>>();
  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice[]>();
  /** The field has the focus when the dialog opens. */
  readonly first = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  readonly hint = input('');

  protected readonly errorOf = errorOf;
}
