import { provideBrowserGlobalErrorListeners } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { showErrors } from './show-errors.ts';
import { SnackbarService } from '../state/snackbar.service.ts';

it('tells the user what went wrong, but not what the browser remarks', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const showError = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideBrowserGlobalErrorListeners(),
      showErrors,
      { provide: SnackbarService, useValue: { showError } },
    ],
  });
  TestBed.inject(SnackbarService);
  const lost = new Error('The disk is full');
  window.dispatchEvent(new ErrorEvent('error', { error: lost }));
  window.dispatchEvent(new ErrorEvent('error', { message: 'ResizeObserver loop completed' }));
  expect(new Set(showError.mock.calls.flat())).toEqual(new Set([lost]));
});
