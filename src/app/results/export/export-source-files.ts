import { inject } from '@angular/core';
import { saveFile } from '#kit/files/save-file';
import { ZipArchive } from '../../shared/files/zip-archive.ts';
import { DatabaseBridgeService } from '../../state/bridge.ts';
import { ProjectsService } from '../../state/projects.service.ts';
import { info, SnackbarService } from '../../state/snackbar.service.ts';
import { oneAtATime } from '../../commands/one-at-a-time.ts';

/** Returns the command that exports the instrument files of the selected results as they were imported. */
export function sourceFileExport() {
  const database = inject(DatabaseBridgeService);
  const projects = inject(ProjectsService);
  const notices = inject(SnackbarService);
  const command = oneAtATime();

  return command(async (showProgress) => {
    const started = new Date().toISOString();
    const rows = projects.selectedRows();
    let first: { name: string; data: Uint8Array } | undefined;
    let archive: ZipArchive | undefined;
    for (const [index, { id }] of rows.entries()) {
      showProgress(index, rows.length);
      const file = await database.getBinaryAttachment(id);
      if (!file) continue; // the result was imported as a document
      if (first && !archive) {
        archive = new ZipArchive();
        archive.add(first.name, first.data);
      }
      archive?.add(file.name, file.data);
      first ??= file;
    }
    if (archive) saveFile(`export_binary_${started}.zip`, await archive.finish());
    else if (first) saveFile(first.name, new Blob([new Uint8Array(first.data)]));
    else notices.openSnackBar($localize`The selected results have no source files.`, info);
  });
}
