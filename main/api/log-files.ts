import type { FileAccess } from '#bridge/api';
import { readFile, readdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { constants, gunzip } from 'node:zlib';
import { UNFINISHED_ENDING } from '../log-rotation.ts';

/** Reads the log files, which users send when they need help. The page can read no other folder. */
export const logFiles = (logsFolder: string): FileAccess => ({
  async readFileContents(folderPath) {
    if (resolve(folderPath) !== resolve(logsFolder)) return { success: false, error: 'Only the logs can be read' };
    try {
      const names = (await readdir(logsFolder)).filter((name) => !name.endsWith(UNFINISHED_ENDING)).sort();
      return { success: true, files: await Promise.all(names.map((name) => readLog(logsFolder, name))) };
    } catch (error) {
      return { success: false, error: (error as Error).message };
    }
  },
});

/** Returns a message in place of a damaged log, so that the user can still send the others. */
async function readLog(folder: string, name: string) {
  const isCompressed = name.endsWith('.gz');
  const file = isCompressed ? name.slice(0, -3) : name;
  try {
    const bytes = await readFile(join(folder, name));
    return { file, content: String(isCompressed ? await unpack(bytes) : bytes) };
  } catch (error) {
    return { file, content: `This log could not be read: ${(error as Error).message}` };
  }
}

/** Z_SYNC_FLUSH returns all that can be read of a file that was cut short. */
const unpack = (bytes: Uint8Array) => promisify(gunzip)(bytes, { finishFlush: constants.Z_SYNC_FLUSH });
