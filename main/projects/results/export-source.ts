import { join } from 'node:path';
import type { ResultDocument } from '#bridge/db';
import { isRefused } from '#bridge/replies';
import { fileNameOf } from '#kit/files/file-name';
import { safeWriteFile } from '../../files/safe-write-file.ts';
import type { ProjectContext } from '../context.ts';

/** Writes the stored source file of a result into a folder, under its own name. */
export const exportBinaryFile = ({ store, log }: ProjectContext) =>
  async function (
    resultId: string,
    exportPath: string,
  ): Promise<{ success: boolean; message: string; filePath?: string }> {
    const result = await store.get<ResultDocument>(resultId, ['binary']);
    if (isRefused(result)) return { success: false, message: 'Result document not found' };
    const data = result._attachments?.['binary']?.data;
    if (!data) return { success: false, message: 'No binary file available for this result' };
    const filePath = join(exportPath, fileNameOf(result.name) || 'export');
    try {
      await safeWriteFile(filePath, data);
    } catch (error) {
      log.error('exportBinaryFile', error);
      const message = error instanceof Error ? error.message : String(error);
      return { success: false, message: `Failed to export binary file: ${message}` };
    }
    log.info(`Exported binary file: ${filePath}`);
    return { success: true, message: 'Binary file exported successfully', filePath };
  };
