import { spawn } from 'node:child_process';
import { chmodSync } from 'node:fs';
import { openWithSystem } from '../files/open-with-system.ts';

/** Hands over to the installer, which outlives us. */
export function installUpdate(path: string) {
  if (process.platform === 'win32') spawn(path, ['/S'], { detached: true, stdio: 'ignore' }).unref();
  else {
    chmodSync(path, 0o755);
    openWithSystem(path);
  }
}
