import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import { DynamicComponent } from '../dynamic.component.ts';
import type { JsonSchema } from '../schema/json-schema.ts';
import { OutlineComponent } from './outline.component.ts';

const schema: JsonSchema = {
  type: 'object',
  properties: {
    site: { type: 'string', title: 'Site', minLength: 3 },
    pin: { type: 'string', title: 'Pin', _ext_: { uiControl: { string: 'Password' } } },
    fibers: { type: 'array', title: 'Fibers', maxItems: 1, items: { type: 'integer', title: 'Fiber' } },
  },
};

@Component({
  imports: [DynamicComponent, OutlineComponent],
  template: `
    <orvenna-dynamic
      [options]="{ schema, value: { site: 'North', pin: '1234', fibers: [7] }, propertyTemplate: outline }"
      (valueChange)="value = $event.value"
    />
    <ng-template #outline let-root><orvenna-dynamic-outline [prop]="root" /></ng-template>
  `,
})
class HostComponent {
  readonly schema = schema;
  value: unknown;
}

it('edits one value at a time in its place, and Tab leads to the next one', async () => {
  const host = TestBed.createComponent(HostComponent).componentInstance;
  await screen.findByText('********');
  screen.getByText(/^Fibers\s+\(1\)$/);
  expect(screen.queryByRole('button', { name: 'Add a list item' })).toBeNull(); // the list is full

  fireEvent.click(await screen.findByText('North'));
  const site = await screen.findByRole<HTMLInputElement>('textbox');
  await waitFor(() => expect(document.activeElement).toBe(site));
  fireEvent.input(site, { target: { value: 'No' } });
  await screen.findByText('Length must be > 2');
  fireEvent.keyDown(site, { key: 'Escape' });
  await screen.findByText('North');

  fireEvent.click(screen.getByText('7'));
  const fiber = await screen.findByRole('textbox');
  fireEvent.keyDown(fiber, { key: 'Tab', shiftKey: true });
  await waitFor(() => expect(screen.getByPlaceholderText('Password')).toBe(document.activeElement));
  expect(host.value).toEqual({ site: 'North', pin: '1234', fibers: [7] });
});
