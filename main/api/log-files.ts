import type { FileAccess } from '#bridge/api';
import { readFile, readdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { constants, gunzip } from 'node:zlib';
import { UNFINISHED_ENDING } from '../log-rotation.ts';

/** The log files as texts, for the user to send. Other folders are refused. */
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

/** One that is damaged tells so in its place: help is needed all the more. */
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

/** As much as there is of one that was cut short. */
const unpack = (bytes: Uint8Array) => promisify(gunzip)(bytes, { finishFlush: constants.Z_SYNC_FLUSH });
