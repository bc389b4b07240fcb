import { DestroyRef, inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { DialogService } from '#kit/dialog/dialog.service';
import { DialogsBridgeService, listen } from '../../state/bridge.ts';

/** Opens the dialogs that the host asks for and sends it the answers. Call it once, as the application starts. */
export function showHostDialogs() {
  const host = inject(DialogsBridgeService);
  const dialogs = inject(MatDialog);
  const messages = inject(DialogService);
  const removers = [
    listen('choose-folder', async ({ id, start }) => {
      const { FolderDialogComponent } = await import('./folder-dialog.component.ts');
      const dialogId = 'choose-folder';
      if (dialogs.getDialogById(dialogId)) return void host.answerDialog(id); // a double click asks twice
      const dialog = dialogs.open(FolderDialogComponent, { id: dialogId, data: start, width: '40em' });
      dialog.afterClosed().subscribe((path: string | undefined) => void host.answerDialog(id, path));
    }),
    listen('show-error', ({ id, title, message }) => {
      const dialog = messages.info({ title, content: message });
      dialog.afterClosed().subscribe(() => void host.answerDialog(id));
    }),
    listen('save-failed', (name) => {
      const content = $localize`File save failed: ${name}:file:. The disk may be full, or the folder write-protected.`;
      messages.info({ title: $localize`Save Failed`, content });
    }),
  ];
  host.pageIsReady().catch(() => {}); // fails outside the program's window, where there is no host
  inject(DestroyRef).onDestroy(() => removers.forEach((remove) => remove()));
}
