import { inject, Service } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import type { ConfirmOptions, DialogOptions } from './dialog-options.ts';
import { DialogComponent } from './dialog.component.ts';

type Placement = Omit<MatDialogConfig, 'data' | 'disableClose'>;

/**
 * Asks or tells the user something: `if (await dialogs.ask({ … })) remove()`. A question that is to stay open until the work
 * is done, and to say what went wrong, is given the work: `dialogs.confirm({ …, confirmAction })`.
 */
@Service()
export class DialogService {
  private readonly dialogs = inject(MatDialog);

  info(options: Omit<DialogOptions, 'actions'>, placement?: Placement) {
    return this.custom({ ...options, actions: [{ text: $localize`Ok`, default: true }] }, placement);
  }

  /** Answers whether the user agrees, once the question is gone. */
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

  /** For any buttons and contents. Only its actions close the dialog, or the caller through the handle. */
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
