import { ErrorHandler, inject, Injector } from '@angular/core';
import { SnackbarService } from '../state/snackbar.service.ts';

/** What nobody expected is told to the user too; the host's errors carry a text for them. */
class NotifyingErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector); // the notices themselves need an error handler

  override handleError(error: unknown) {
    super.handleError(error);
    // The browser's own remarks, as on elements that change size while it measures, name no error of ours.
    if (error instanceof Error && error.cause instanceof ErrorEvent) return;
    this.injector.get(SnackbarService).showError(error);
  }
}
export const provideErrorHandler = { provide: ErrorHandler, useClass: NotifyingErrorHandler };
