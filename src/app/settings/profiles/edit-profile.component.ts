import { Component, inject, signal } from '@angular/core';
import { form, maxLength } from '@angular/forms/signals';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import { textRule } from '#kit/form/rules';
import type { Submit } from '#kit/form/submit';
import { TextFieldComponent } from '#kit/form/text-field.component';
import { profileNameProblem } from './profile-name.ts';

const MAX_NAME_LENGTH = 50;

export interface ProfileNaming {
  /** Absent for a new profile. */
  readonly name?: string;
  /** Names of the other profiles. */
  readonly otherNames: readonly string[];
}

/** Asks for the name of a profile, and closes with it. */
@Component({
  selector: 'app-edit-profile',
  imports: [FormDialogComponent, TextFieldComponent],
  template: `
    <kit-form-dialog [heading]="texts.heading" [submitText]="texts.submit" [form]="fields" [submit]="save">
      <kit-text-field
        i18n-label
        label="Project Profile"
        i18n-placeholder
        placeholder="Enter project profile"
        [field]="fields.name"
        first
      />
    </kit-form-dialog>
  `,
})
export class EditProfileComponent {
  private readonly data = inject<ProfileNaming>(MAT_DIALOG_DATA);
  private readonly dialog = inject(MatDialogRef);
  private readonly typed = signal({ name: this.data.name ?? '' });
  protected readonly fields = form(this.typed, ({ name }) => {
    textRule(name, profileNameProblem);
    maxLength(name, MAX_NAME_LENGTH);
  });
  protected readonly texts =
    this.data.name === undefined
      ? { heading: $localize`Add Project Profile`, submit: $localize`Add` }
      : { heading: $localize`Edit Project Profile`, submit: $localize`Update` };

  protected readonly save: Submit = async () => {
    const { name } = this.typed();
    if (this.data.otherNames.includes(name)) return $localize`Duplicate profile is not allowed.`;
    this.dialog.close(name);
    return undefined;
  };
}
