import { inject, Service } from '@angular/core';
import { DialogService } from '#kit/dialog/dialog.service';

/** Asks the user before an import or merge is cancelled. */
@Service()
export class CancelDialogServiceService {
  private readonly dialogs = inject(DialogService);

  /** Pass the number of `imported` results when the import has already ended. Resolves to true if the user agrees. */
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
