import { inject } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { DialogService } from '#kit/dialog/dialog.service';
import { chooseFiles } from '#kit/files/choose-files';
import { certificateDetails } from './certificate-details.ts';
import { type AskedFile, PasswordDialogComponent } from './password-dialog.component.ts';
import { certificateText, keyText, needsPassword } from './pem-blocks.ts';

/** What a field takes of a file. */
export type Wanted = 'certificate' | 'key' | 'both';

const holds = (text: string, wanted: Wanted) =>
  (wanted === 'key' || certificateDetails(text) !== undefined) && (wanted === 'certificate' || keyText(text) !== '');

/**
 * Lets the user choose a file and asks for its password where it has one. Answers nothing when he changes his mind, or
 * when the file doesn't hold what is wanted, which he is told.
 */
export function certificateImport() {
  const dialogs = inject(DialogService);
  const windows = inject(MatDialog);

  const askPassword = (data: AskedFile): Promise<string | undefined> =>
    firstValueFrom(windows.open(PasswordDialogComponent, { data, width: '480px' }).afterClosed());

  return async (wanted: Wanted) => {
    const [file] = await chooseFiles('.pem, .crt, .cer, .pfx, .txt');
    if (!file) return undefined;
    const { name } = file;
    const isContainer = /\.(pfx|p12)$/.test(name);
    const contents = isContainer ? new Uint8Array(await file.arrayBuffer()) : await file.text();
    const isUsable = typeof contents !== 'string' || holds(contents, wanted);
    const isOpen = typeof contents === 'string' && !needsPassword(contents);
    const text = !isUsable ? '' : isOpen ? contents : await askPassword({ name, contents });
    if (text === undefined) return undefined;
    if (holds(text, wanted)) return { certificate: certificateText(text), key: keyText(text) };
    dialogs.info({ title: $localize`Import Certificate`, content: $localize`Invalid file or content` });
    return undefined;
  };
}
