import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { DialogService } from '#kit/dialog/dialog.service';

/** Asks before a running import or merge is cancelled. */
@Service()
export class CancelDialogServiceService {
  private readonly dialogs = inject(DialogService);

  async openConfirmationDialog(action: 'import' | 'merge' = 'import'): Promise<boolean> {
    let isConfirmed = false;
    const dialog = this.dialogs.confirm({
      title: $localize`Confirmation`,
      content:
        action === 'merge'
          ? $localize`Are you sure you want to cancel the merge?`
          : $localize`Are you sure you want to cancel the import?`,
      confirmText: $localize`Yes`,
      cancelText: $localize`No`,
      confirmAction: () => void (isConfirmed = true),
    });
    await firstValueFrom(dialog.afterClosed(), { defaultValue: undefined });
    return isConfirmed;
  }
}
