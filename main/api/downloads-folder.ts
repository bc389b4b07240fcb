import { existsSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/** Returns the user's folder for downloads, or their home folder if there is none: callers need one that exists. */
export function downloadsFolder(): string {
  const home = homedir();
  const folder = configuredFolder(home) ?? join(home, 'Downloads');
  return existsSync(folder) ? folder : home;
}

/** On Linux, users can choose the folder in the settings of their desktop. */
function configuredFolder(home: string): string | undefined {
  try {
    const folders = readFileSync(
      join(process.env['XDG_CONFIG_HOME'] || join(home, '.config'), 'user-dirs.dirs'),
      'utf8',
    );
    const path = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(folders)?.[1];
    return path?.replace('$HOME', home);
  } catch {
    return undefined; // Windows, macOS and some Linux desktops don't have this file
  }
}
