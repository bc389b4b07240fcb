import { inject, Service } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import type { ConfirmOptions, DialogOptions } from './dialog-options.ts';
import { DialogComponent } from './dialog.component.ts';

type Placement = Omit<MatDialogConfig, 'data' | 'disableClose'>;

/**
 * Tells or asks the user something: `if (await dialogs.ask({ … })) remove()`. Use `confirm` with a `confirmAction` for
 * a dialog that stays open until the work is done, and that shows what went wrong.
 */
@Service()
export class DialogService {
  private readonly dialogs = inject(MatDialog);

  info(options: Omit<DialogOptions, 'actions'>, placement?: Placement) {
    return this.custom({ ...options, actions: [{ text: $localize`Ok`, default: true }] }, placement);
  }

  /** Resolves to whether the user agrees, once the dialog has closed. */
  async ask(options: Omit<ConfirmOptions, 'confirmAction'>, placement?: Placement): Promise<boolean> {
    let hasAgreed = false;
    const confirmAction = () => {
      hasAgreed = true;
    };
    const question = this.confirm({ ...options, confirmAction }, placement);
    await firstValueFrom(question.afterClosed(), { defaultValue: undefined });
    return hasAgreed;
  }

  confirm(options: ConfirmOptions, placement?: Placement) {
    const { cancelText, confirmText, defaultCancel = false, confirmEnabled, confirmAction, ...rest } = options;
    const actions = [
      { text: cancelText || $localize`Cancel`, default: defaultCancel, isEscapeAction: true },
      {
        text: confirmText || $localize`Ok`,
        default: !defaultCancel,
        isEnterAction: true,
        enabled: confirmEnabled,
        action: confirmAction,
      },
    ];
    return this.custom({ ...rest, actions }, placement);
  }

  /**
   * Opens a dialog with any buttons and content. It closes by its own actions, or when the caller closes the returned
   * reference.
   */
  custom(options: DialogOptions, placement: Placement = {}): MatDialogRef<DialogComponent, void> {
    return this.dialogs.open(DialogComponent, {
      position: { top: '8vh' },
      minWidth: '30em',
      ...placement,
      data: options,
      disableClose: true,
    });
  }
}
