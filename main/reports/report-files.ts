import type { ReportService } from '#bridge/reports';
import { rm } from 'node:fs/promises';
import { basename, join, resolve } from 'node:path';
import { oneDriveErrorMessage, safeWriteFile } from '../files/safe-write-file.ts';
import type { UserDialogs } from '../window/dialogs.ts';

/** Writes files of reports into folders that the user chooses. `deleteFile` removes only files written this way. */
export function reportFiles(dialogs: Pick<UserDialogs, 'chooseFolder'>) {
  const writtenFiles = new Set<string>();
  return {
    chooseSaveDirectory: () => dialogs.chooseFolder(),
    async saveFileToDirectory({ directory, filename, buffer }) {
      if (filename !== basename(filename) || /^\.*$/.test(filename)) throw new Error('Invalid file name');
      const path = join(resolve(directory), filename);
      try {
        await safeWriteFile(path, buffer);
      } catch (error) {
        const message = oneDriveErrorMessage(error);
        throw message ? new Error(message, { cause: error }) : error;
      }
      writtenFiles.add(path);
      return path;
    },
    async deleteFile(filePath) {
      const path = resolve(filePath);
      if (!writtenFiles.delete(path)) throw new Error('Only files of this report run can be deleted');
      await rm(path, { force: true });
    },
  } satisfies Partial<ReportService>;
}
