import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { DialogService } from '#kit/dialog/dialog.service';

/** Asks before a running import or merge is cancelled. */
@Service()
export class CancelDialogServiceService {
  private readonly dialogs = inject(DialogService);

  /** `imported` results came in with an import that has ended. */
  async openConfirmationDialog(action: 'import' | 'merge' = 'import', imported = 0): Promise<boolean> {
    let isConfirmed = false;
    const dialog = this.dialogs.confirm({
      title: $localize`Confirmation`,
      content: imported
        ? $localize`The import is complete. Results that came in: ${imported}:count:. Do you want to remove them again?`
        : action === 'merge'
          ? $localize`Are you sure you want to cancel the merge?`
          : $localize`Are you sure you want to cancel the import?`,
      confirmText: $localize`Yes`,
      cancelText: $localize`No`,
      defaultCancel: imported > 0,
      confirmAction: () => void (isConfirmed = true),
    });
    await firstValueFrom(dialog.afterClosed(), { defaultValue: undefined });
    return isConfirmed;
  }
}
