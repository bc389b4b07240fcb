import { ErrorHandler, inject, Injector } from '@angular/core';
import { SnackbarService } from '../state/snackbar.service.ts';

/** Shows unexpected errors to the user as well. Errors of the host have a message for users. */
class NotifyingErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector); // gets the snackbar later, since that needs an error handler itself

  override handleError(error: unknown) {
    super.handleError(error);
    // The browser also reports harmless events here, for example that elements changed their size while it measured
    // them.
    if (error instanceof Error && error.cause instanceof ErrorEvent) return;
    this.injector.get(SnackbarService).showError(error);
  }
}
export const provideErrorHandler = { provide: ErrorHandler, useClass: NotifyingErrorHandler };
