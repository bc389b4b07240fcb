import { spawn } from 'node:child_process';
import { chmodSync } from 'node:fs';

const ownCommandLine = () => [process.execPath, ...process.execArgv, ...process.argv.slice(1)];

/**
 * Starts the installer in a process that outlives the program. If `startAgain` is set, the program starts again after
 * the installation. File names are passed to the script as variables or arguments and aren't part of its text, so that
 * no name can change what it does.
 */
export function installUpdate(path: string, startAgain: boolean, commandLine = ownCommandLine()) {
  const options = { detached: true, windowsHide: true, stdio: 'ignore' } as const;
  const [program = '', ...rest] = startAgain ? commandLine : [];
  if (process.platform === 'win32') {
    const script =
      'Start-Process -Wait $env:INSTALLER /S; if ($env:NEXT) { Start-Process $env:NEXT $env:NEXT_OPTIONS }';
    const variables = { INSTALLER: path, NEXT: program, NEXT_OPTIONS: rest.map((option) => `"${option}"`).join(' ') };
    spawn('powershell', ['-NoProfile', '-Command', script], {
      ...options,
      env: { ...process.env, ...variables },
    }).unref();
  } else {
    chmodSync(path, 0o755);
    const open = process.platform === 'darwin' ? 'open -W' : 'xdg-open';
    spawn('sh', ['-c', `${open} "$0"; [ -z "$1" ] || exec "$@"`, path, program, ...rest], options).unref();
  }
}
