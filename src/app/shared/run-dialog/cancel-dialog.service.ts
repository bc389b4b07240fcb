import { inject, Service } from '@angular/core';
import { DialogService } from '#kit/dialog/dialog.service';

/** Asks before a running import or merge is cancelled. */
@Service()
export class CancelDialogServiceService {
  private readonly dialogs = inject(DialogService);

  /** `imported` results came in with an import that has ended. */
  openConfirmationDialog(action: 'import' | 'merge' = 'import', imported = 0): Promise<boolean> {
    const question =
      action === 'merge'
        ? $localize`Are you sure you want to cancel the merge?`
        : $localize`Are you sure you want to cancel the import?`;
    return this.dialogs.ask({
      title: $localize`Confirmation`,
      content: imported
        ? $localize`The import is complete. Results that came in: ${imported}:count:. Do you want to remove them again?`
        : question,
      confirmText: $localize`Yes`,
      cancelText: $localize`No`,
      defaultCancel: imported > 0,
    });
  }
}
