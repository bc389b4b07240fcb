import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { DialogService } from '#kit/dialog/dialog.service';
import { chooseFiles } from '#kit/files/choose-files';
import { certificateDetails } from './certificate-details.ts';
import { PasswordDialogComponent, type PasswordDialogData } from './password-dialog.component.ts';
import { certificateText, keyText, needsPassword } from './pem-blocks.ts';

/** What a field needs from a file. */
export type WantedContent = 'certificate' | 'key' | 'both';

const hasContent = (text: string, wanted: WantedContent) =>
  (wanted === 'key' || certificateDetails(text) !== undefined) && (wanted === 'certificate' || keyText(text) !== '');

/**
 * Returns a function that lets the user choose a file, and asks for its password if it has one. It resolves to
 * undefined when the user cancels. When the file lacks the wanted content, it tells the user and resolves to undefined
 * too.
 */
export function certificateImport() {
  const dialogs = inject(DialogService);
  const matDialog = inject(MatDialog);

  const askPassword = (data: PasswordDialogData): Promise<string | undefined> =>
    firstValueFrom(matDialog.open(PasswordDialogComponent, { data, width: '480px' }).afterClosed());

  async function readText(file: File, wanted: WantedContent): Promise<string | undefined> {
    const { name } = file;
    const isContainer = /\.(pfx|p12)$/.test(name);
    if (isContainer) return askPassword({ name, contents: new Uint8Array(await file.arrayBuffer()) });
    const contents = await file.text();
    return hasContent(contents, wanted) && needsPassword(contents) ? askPassword({ name, contents }) : contents;
  }

  return async function importCertificate(wanted: WantedContent) {
    const [file] = await chooseFiles('.pem, .crt, .cer, .pfx, .txt');
    if (!file) return undefined;
    const text = await readText(file, wanted);
    if (text === undefined) return undefined;
    if (hasContent(text, wanted)) return { certificate: certificateText(text), key: keyText(text) };
    dialogs.info({ title: $localize`Import Certificate`, content: $localize`Invalid file or content` });
    return undefined;
  };
}
