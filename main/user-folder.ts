import { accessSync, chmodSync, constants, mkdirSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/** Returns the folder for Lumatrace's data, which lies where this system keeps the data of the user's programs. */
export function userFolder(): string {
  const { APPDATA, XDG_CONFIG_HOME, HOME = homedir() } = process.env;
  const base = {
    win32: APPDATA ?? join(homedir(), 'AppData', 'Roaming'),
    darwin: join(HOME, 'Library', 'Application Support'),
  } as Record<string, string | undefined>;
  return join(base[process.platform] ?? (XDG_CONFIG_HOME || join(HOME, '.config')), 'lumatrace');
}

/**
 * Creates the folder if it is missing, and makes sure that only its user can open it. Throws when the program can't
 * write to it: without it not even the window opens.
 */
export function prepareUserFolder(folder: string) {
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    accessSync(folder, constants.W_OK);
  } catch (error) {
    const reason = (error as Error).message;
    throw new Error(`Lumatrace can't write to the folder of its data. Solve that, then start it again: ${reason}`, {
      cause: error,
    });
  }
  try {
    chmodSync(folder, 0o700); // `mkdirSync` sets the mode only of a new folder
  } catch {
    // Fails on disks whose format has no permissions.
  }
}
