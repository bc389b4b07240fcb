import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import { textRule } from '#kit/form/rules';
import type { Submit } from '#kit/form/submit';
import { TextFieldComponent } from '#kit/form/text-field.component';

/** Asks for one new label, and closes with it. Its data is a function that returns what is wrong with a label. */
@Component({
  selector: 'app-add-label',
  imports: [FormDialogComponent, TextFieldComponent],
  template: `
    <kit-form-dialog
      i18n-heading
      heading="Add New Label"
      i18n-submitText
      submitText="Add"
      [form]="fields"
      [submit]="add"
    >
      <kit-text-field
        i18n-label
        label="Label"
        i18n-placeholder
        placeholder="Enter Label"
        [field]="fields.label"
        first
      />
    </kit-form-dialog>
  `,
})
export class AddLabelComponent {
  private readonly dialog = inject<MatDialogRef<unknown, string>>(MatDialogRef);
  private readonly problemOf = inject<(label: string) => string | undefined>(MAT_DIALOG_DATA);
  protected readonly fields = form(signal({ label: '' }), ({ label }) =>
    textRule(label, (text) => (text ? this.problemOf(text) : '')),
  );
  protected readonly add: Submit = async () => this.dialog.close(this.fields.label().value());
}
