import { readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/** The user's folder for downloads; Linux desktops let users name it. */
export function downloadsFolder(): string {
  const home = homedir();
  try {
    const folders = readFileSync(
      join(process.env['XDG_CONFIG_HOME'] || join(home, '.config'), 'user-dirs.dirs'),
      'utf8',
    );
    const named = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(folders)?.[1];
    if (named) return named.replace('$HOME', home);
  } catch {
    // systems without that file use the usual name
  }
  return join(home, 'Downloads');
}
