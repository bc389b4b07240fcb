import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SnackbarService } from '../state/snackbar.service.ts';
import { provideErrorHandler } from './error-handler.ts';

it('tells the user about errors, but not about remarks of the browser', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const showError = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideErrorHandler, { provide: SnackbarService, useValue: { showError } }],
  });
  const handler = TestBed.inject(ErrorHandler);
  const lost = new Error('The disk is full');
  handler.handleError(lost);
  // this is how Angular wraps an event without an error
  handler.handleError(new Error('ResizeObserver loop completed', { cause: new ErrorEvent('error') }));
  expect(showError.mock.calls).toEqual([[lost]]);
});
