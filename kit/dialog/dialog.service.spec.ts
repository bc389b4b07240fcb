import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import { DialogService } from './dialog.service.ts';

const press = (key: string, target: Element = document.body) => fireEvent.keyDown(target, { key });
const closed = (text: string) => waitFor(() => expect(screen.queryByText(text)).toBeNull());

it('Enter confirms, Escape cancels, and only the topmost dialog hears them', async () => {
  const dialogs = TestBed.inject(DialogService);
  const [lower, upper] = ['Lower', 'Upper'].map((title) => dialogs.ask({ title, content: `${title} text` }));
  await screen.findByText('Upper text');

  press('Escape');
  expect(await upper).toBe(false);
  await closed('Upper text');
  screen.getByText('Lower text');

  press('Enter');
  expect(await lower).toBe(true);
  await closed('Lower text');
});

it('stays open while the work runs, after a refusal, and says why it failed', async () => {
  let refuse = (_answer: false) => {};
  const answers = [
    () =>
      new Promise<boolean>((resolve) => {
        refuse = resolve;
      }),
    () => Promise.reject(new Error('The disk is full')),
  ];
  const enabled = signal(false);
  TestBed.inject(DialogService).confirm({
    content: 'Save?',
    confirmText: 'Save',
    confirmEnabled: enabled,
    confirmAction: () => answers.shift()?.(),
  });
  const save = await screen.findByRole<HTMLButtonElement>('button', { name: 'Save' });
  press('Enter');
  expect(answers.length).toBe(2);

  enabled.set(true);
  await waitFor(() => expect(save.disabled).toBe(false));
  fireEvent.click(save);
  press('Enter'); // the click has already started the action
  expect(answers.length).toBe(1);
  await waitFor(() => expect(save.disabled).toBe(true));
  refuse(false);
  await waitFor(() => expect(save.disabled).toBe(false));

  fireEvent.click(save);
  await screen.findByText('The disk is full');
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  await closed('Save?');
});

it('runs an action once, also for a double click', async () => {
  const confirmAction = vi.fn();
  TestBed.inject(DialogService).confirm({ content: 'Delete?', confirmText: 'Delete', confirmAction });
  const button = await screen.findByRole('button', { name: 'Delete' });
  fireEvent.click(button);
  fireEvent.click(button);
  expect(confirmAction).toHaveBeenCalledTimes(1);
  await closed('Delete?');
});

it('has the filled button at the right, also where that one is "Cancel"', async () => {
  TestBed.inject(DialogService).confirm({ content: 'Remove all?', confirmText: 'Remove', defaultCancel: true });
  await screen.findByText('Remove all?');
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent.trim())).toEqual(['Remove', 'Cancel']);
  press('Escape');
  await closed('Remove all?');
});
