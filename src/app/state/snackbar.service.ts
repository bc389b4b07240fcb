import { inject, Service } from '@angular/core';
import { MatSnackBar } from '@angular/material/snack-bar';
import { errorText } from '#kit/text/error-text';

/** Short notices at the bottom of the window. */
@Service()
export class SnackbarService {
  private readonly notices = inject(MatSnackBar);

  /** `kind` names the notice ("Success", "Failed", "Warning", "Info") and stands on its button. */
  openSnackBar(message: string, kind: string) {
    this.notices.open(message, kind, { duration: 5000, horizontalPosition: 'center', verticalPosition: 'bottom' });
  }

  /** Tells what went wrong: a text, or what was caught, as the host's errors carry a text for the user. */
  showError(problem: unknown) {
    this.openSnackBar(errorText(problem), $localize`Failed`);
  }
}
