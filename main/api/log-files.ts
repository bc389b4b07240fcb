import type { FileAccess } from '#bridge/api';
import { readFile, readdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';

/** The log files as texts, for the user to send. Other folders are refused. */
export const logFiles = (logsFolder: string): FileAccess => ({
  async readFileContents(folderPath) {
    if (resolve(folderPath) !== resolve(logsFolder)) return { success: false, error: 'Only the logs can be read' };
    try {
      const names = (await readdir(logsFolder)).sort();
      return { success: true, files: await Promise.all(names.map((name) => readLog(logsFolder, name))) };
    } catch (error) {
      return { success: false, error: (error as Error).message };
    }
  },
});

async function readLog(folder: string, name: string) {
  const bytes = await readFile(join(folder, name));
  const isCompressed = name.endsWith('.gz');
  return {
    file: isCompressed ? name.slice(0, -3) : name,
    content: String(isCompressed ? await promisify(gunzip)(bytes) : bytes),
  };
}
