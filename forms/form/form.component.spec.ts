import { ApplicationRef, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, waitFor, within } from '@testing-library/dom';
import { DynamicComponent } from '../dynamic.component.ts';
import type { JsonSchema } from '../schema/json-schema.ts';
import type { DynamicOptions, DynamicValueChange } from '../tree/options.ts';
import { FormComponent } from './form.component.ts';

@Component({
  imports: [DynamicComponent, FormComponent],
  template: `
    <orvenna-dynamic
      [options]="{ schema: schema(), value: value, propertyTemplate: form, getPropertyActions: actions }"
      (valueChange)="changes.push($event)"
      (validationErrors)="errors = $event.length"
    />
    <ng-template #form let-root><orvenna-dynamic-form [prop]="root" [disabled]="disabled()" /></ng-template>
  `,
})
class HostComponent {
  readonly schema = signal<JsonSchema>({});
  readonly disabled = signal(false);
  value: unknown;
  changes: DynamicValueChange[] = [];
  errors = 0;
  actions: DynamicOptions['getPropertyActions'];
}

async function show(schema: JsonSchema, value: unknown, actions?: DynamicOptions['getPropertyActions']) {
  const fixture = TestBed.createComponent(HostComponent);
  Object.assign(fixture.componentInstance, { value, actions });
  fixture.componentInstance.schema.set(schema);
  await fixture.whenStable();
  return fixture.componentInstance;
}
const field = (name: string) => screen.findByRole<HTMLInputElement>('textbox', { name });
const type = (input: HTMLElement, value: string) => fireEvent.input(input, { target: { value } });
const text: JsonSchema = { type: 'string' };

it('shows other fields when a condition changes, and leaves the focused field and its text alone', async () => {
  const host = await show(
    {
      type: 'object',
      properties: { power: { type: 'number', title: 'Power' }, name: text },
      if: { properties: { power: { minimum: 10 } }, required: ['power'] },
      then: { properties: { reason: { type: 'string' }, name: { minLength: 3 } }, required: ['reason'] },
    },
    { name: 'ab' },
  );
  const power = await field('Power');
  power.focus();
  type(power, '1');
  type(power, '12.');
  await field('Reason *');
  await screen.findByText('Length must be > 2');
  expect(document.activeElement).toBe(power);
  expect(power.value).toBe('12.');
  expect(host.changes.at(-1)).toEqual({ previousValue: { name: 'ab' }, value: { name: 'ab', power: 12 } });
  expect(host.errors).toBe(2);

  fireEvent.blur(power);
  await waitFor(() => expect(power.value).toBe('12'));
});

it('adds, moves and removes entries of a list', async () => {
  const host = await show(
    { type: 'object', properties: { ports: { type: 'array', maxItems: 2, items: { type: 'string', title: 'Port' } } } },
    {},
  );
  const value = () => host.changes.at(-1)?.value;
  screen.getByText('Ports (0)');
  screen.getByText(/List contains no items, click/);
  const add = screen.getByRole('button', { name: 'Add a list item' });
  for (const name of ['A', 'B']) {
    fireEvent.click(add);
    const fields = await waitFor(() => {
      const all = screen.getAllByRole('textbox', { name: 'Port *' });
      expect(all).toHaveLength(name === 'A' ? 1 : 2);
      return all;
    });
    type(fields.at(-1)!, name);
  }
  await waitFor(() => expect(value()).toEqual({ ports: ['A', 'B'] }));
  expect(add.ariaDisabled).toBe('true');
  const [first] = screen.getAllByRole('textbox', { name: 'Port *' });
  fireEvent.click(screen.getAllByRole('button', { name: 'Move down in list' })[0]!);
  await waitFor(() => expect(value()).toEqual({ ports: ['B', 'A'] }));
  expect(screen.getAllByRole('textbox', { name: 'Port *' })[1]).toBe(first);
  fireEvent.click(screen.getAllByRole('button', { name: 'Remove list item' })[0]!);
  await waitFor(() => expect(value()).toEqual({ ports: ['A'] }));

  host.disabled.set(true);
  await waitFor(() => expect(screen.queryByRole('button', { name: /list/ })).toBeNull());
  expect((first as HTMLInputElement).disabled).toBe(true);
});

it('stores "(no value)" as null, and stays as it is when the host passes the same options again', async () => {
  const schema: JsonSchema = {
    type: 'object',
    properties: { band: { type: 'string', title: 'Band', enum: ['C', null] } },
  };
  const host = await show(schema, { band: 'C' });
  const choice = await screen.findByRole<HTMLSelectElement>('combobox', { name: 'Band' });
  const nothing = within(choice).getByRole<HTMLOptionElement>('option', { name: '(no value)' });
  fireEvent.change(choice, { target: { value: nothing.value } });
  await waitFor(() => expect(host.changes.at(-1)?.value).toEqual({ band: null }));

  host.schema.set(structuredClone(schema));
  await TestBed.inject(ApplicationRef).whenStable();
  expect(screen.getByRole('combobox', { name: 'Band' })).toBe(choice);
  expect(host.changes).toHaveLength(2);
});
