import { inject, Service } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';
import type { ConfirmOptions, DialogOptions } from './dialog-options.ts';
import { DialogComponent } from './dialog.component.ts';

type Placement = Omit<MatDialogConfig, 'data' | 'disableClose'>;

/** Asks or tells the user something. Who needs the answer gives each button its function. */
@Service()
export class DialogService {
  private readonly dialogs = inject(MatDialog);

  info(options: Omit<DialogOptions, 'actions'>, placement?: Placement) {
    return this.custom({ ...options, actions: [{ text: $localize`Ok`, default: true }] }, placement);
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

  /** Only its actions close the dialog, or the caller through the handle. */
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
