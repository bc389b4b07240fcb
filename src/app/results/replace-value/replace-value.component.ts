import { DecimalPipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import type { ResultsGridRow } from '#cdm';
import { FormDialogComponent } from '#kit/form/form-dialog.component';
import { textRule } from '#kit/form/rules';
import { notChangedText, type Submit } from '#kit/form/submit';
import { TextFieldComponent } from '#kit/form/text-field.component';
import { validateValue } from '../../shared/edited-value.ts';
import { ProjectsService } from '../../state/projects.service.ts';

const imports = [DecimalPipe, FormDialogComponent, TextFieldComponent];
const template = `
  <kit-form-dialog
    [heading]="dialog.heading"
    i18n-submitText
    submitText="Submit"
    [form]="dialog.fields"
    [submit]="dialog.save"
  >
    @if (dialog.count > 1) {
      <p i18n>{{ dialog.count | number }} results selected</p>
    }
    <kit-text-field i18n-label label="Replace" [field]="dialog.fields.text" first />
  </kit-form-dialog>
`;

/** Gives all selected results the same site or technician. The text is stored as it was typed. */
function replacement(heading: string, field: 'site' | 'technician', update: 'updateSite' | 'updateOperator') {
  const ids = inject<readonly ResultsGridRow[]>(MAT_DIALOG_DATA).map(({ id }) => id);
  const projects = inject(ProjectsService);
  const typed = signal({ text: '' });
  const fields = form(typed, ({ text }) => textRule(text, (value) => validateValue(field, value)));
  const save: Submit = async (watch) => notChangedText(await projects[update](ids, typed().text, watch), watch);
  return { heading, count: ids.length, fields, save };
}

@Component({ selector: 'app-replace-site', imports, template })
export class ReplaceSiteComponent {
  protected readonly dialog = replacement($localize`Replace Site With`, 'site', 'updateSite');
}

@Component({ selector: 'app-replace-technician', imports, template })
export class ReplaceTechnicianComponent {
  protected readonly dialog = replacement($localize`Replace Technician With`, 'technician', 'updateOperator');
}
