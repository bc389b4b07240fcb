import { inputBinding, outputBinding, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { DisplaySettingsComponent } from './display-settings.component.ts';

it('accepts whole increments from 1 to 50, and restores the last one after other input', async () => {
  const chosen: number[] = [];
  const view = TestBed.createComponent(DisplaySettingsComponent, {
    bindings: [
      inputBinding('wavelengthIncrementNm', signal(5)),
      outputBinding<number>('wavelengthIncrementNmChange', (incrementNm) => chosen.push(incrementNm)),
    ],
  });
  view.autoDetectChanges();
  const field = await screen.findByRole<HTMLInputElement>('spinbutton', { name: 'Wavelength Increment (1-50 nm)' });
  const type = (value: string) => {
    fireEvent.input(field, { target: { value } });
    return field.value;
  };
  expect(['2', '25', '0', '51', '-3', '2.5', '07', '1e1', ''].map(type)).toEqual([
    '2',
    ...Array<string>(7).fill('25'),
    '',
  ]);
  fireEvent.blur(field);
  expect(field.value).toBe('25');
  expect(chosen).toEqual([2, 25]);
});

it('offers the bands, and shows nothing when the view needs no setting', async () => {
  const isShown = signal(true);
  const keys: string[] = [];
  const view = TestBed.createComponent(DisplaySettingsComponent, {
    bindings: [
      inputBinding('showRangeControl', isShown),
      inputBinding('showIncrementControl', () => false),
      outputBinding<string>('wavelengthRangeKeyChange', (key) => keys.push(key)),
    ],
  });
  view.autoDetectChanges();
  fireEvent.click(await screen.findByRole('combobox', { name: 'Wavelength Range' }));
  fireEvent.click(await screen.findByRole('option', { name: 'C + L Band' }));
  expect(keys).toEqual(['clBand']);
  isShown.set(false);
  await view.whenStable();
  expect(screen.queryByText('Display Settings')).toBeNull();
});
