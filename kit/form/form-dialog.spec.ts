import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { MatDialog } from '@angular/material/dialog';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import { FormDialogComponent } from './form-dialog.component.ts';
import { textRule } from './rules.ts';
import { notChangedText, type Submit } from './submit.ts';
import { TextFieldComponent } from './text-field.component.ts';

let work: Submit;

@Component({
  imports: [FormDialogComponent, TextFieldComponent],
  template: `
    <kit-form-dialog heading="Replace Site With" [form]="fields" [submit]="save">
      <kit-text-field label="Replace" [field]="fields.site" first />
    </kit-form-dialog>
  `,
})
class ReplaceSiteComponent {
  protected readonly fields = form(signal({ site: '' }), ({ site }) =>
    textRule(site, (text) => (text.trim() ? undefined : 'Site cannot be empty.')),
  );
  protected readonly save: Submit = (watch) => work(watch);
}

async function open() {
  const closed = vi.fn();
  const autoFocus = false; // tests have no layout, so the dialog would take the focus itself, at any moment
  TestBed.inject(MatDialog).open(ReplaceSiteComponent, { autoFocus }).afterClosed().subscribe(closed);
  const field = await screen.findByRole<HTMLInputElement>('textbox', { name: 'Replace' });
  const save = screen.getByRole<HTMLButtonElement>('button', { name: 'Save' });
  const type = (value: string) => fireEvent.input(field, { target: { value } });
  return { closed, field, save, type };
}

it('waits for a valid value, stays open with the reason, and closes when all is done', async () => {
  const answers = [async () => notChangedText(2), () => Promise.reject(new Error('The disk is full')), async () => {}];
  work = () => answers.shift()!();
  const { closed, field, save, type } = await open();
  expect(save.ariaDisabled).toBe('true');
  expect(screen.queryByText('Site cannot be empty.')).toBeNull(); // the user has not reached the field yet

  save.focus();
  fireEvent.submit(field);
  expect(document.activeElement).toBe(field);
  type(' ');
  await screen.findByText('Site cannot be empty.');
  type('Berlin');

  field.focus();
  fireEvent.submit(field);
  await screen.findByText('2 results were not changed.');
  await waitFor(() => expect(document.activeElement).toBe(field));
  fireEvent.click(save);
  await screen.findByText('The disk is full');
  fireEvent.click(save);
  fireEvent.click(save); // a double click
  await waitFor(() => expect(closed).toHaveBeenCalledWith(true));
});

it('shows how far the work is, and Escape asks it to end before the dialog closes', async () => {
  work = ({ progress, stop }) => {
    progress!(1000, 30_000);
    return new Promise((resolve) => stop!.addEventListener('abort', () => setTimeout(resolve)));
  };
  const { closed, save, type } = await open();
  type('Berlin');
  fireEvent.click(save);
  await screen.findByText('1,000 of 30,000');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  fireEvent.click(document.querySelector('.cdk-overlay-backdrop')!);
  expect(closed).not.toHaveBeenCalled();
  await waitFor(() => expect(closed).toHaveBeenCalled());
});

it('closes with a click beside it', async () => {
  const { closed } = await open();
  fireEvent.click(document.querySelector('.cdk-overlay-backdrop')!);
  await waitFor(() => expect(closed).toHaveBeenCalledWith(undefined));
});
