import { accessSync, chmodSync, constants, mkdirSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/** Where this system keeps the data of its user's programs. */
export function userFolder(): string {
  const { APPDATA, XDG_CONFIG_HOME, HOME = homedir() } = process.env;
  const base = {
    win32: APPDATA ?? join(homedir(), 'AppData', 'Roaming'),
    darwin: join(HOME, 'Library', 'Application Support'),
  } as Record<string, string | undefined>;
  return join(base[process.platform] ?? (XDG_CONFIG_HOME || join(HOME, '.config')), 'lumatrace');
}

/** Creates the folder where it is missing, for its user alone. Nothing works without it, not even the window. */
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
    chmodSync(folder, 0o700); // it may be older
  } catch {
    // Disks of other systems know no rights.
  }
}
