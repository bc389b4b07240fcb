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
