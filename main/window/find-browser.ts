import { accessSync, constants, readFileSync } from 'node:fs';
import { delimiter, isAbsolute, join } from 'node:path';

/** Usual names and places by system, in the order of preference; tools/setup.js reads the same list. */
const usual = JSON.parse(readFileSync(new URL('browsers.json', import.meta.url), 'utf8')) as Record<string, string[]>;

const howToGet: Record<string, string | undefined> = {
  darwin: 'install Google Chrome from https://www.google.com/chrome',
  win32: 'install Microsoft Edge or Google Chrome',
};

export const noBrowser = () =>
  process.env['LUMATRACE_BROWSER']
    ? `LUMATRACE_BROWSER names no program: ${process.env['LUMATRACE_BROWSER']}`
    : `Lumatrace shows its window with Chromium, Google Chrome or Microsoft Edge, and found none: ` +
      (howToGet[process.platform] ?? 'install the package "chromium"');

/** The program of a Chromium, Chrome or Edge on this computer; `chosen` is the user's own choice. */
export function findBrowser(chosen = process.env['LUMATRACE_BROWSER']): string | undefined {
  if (chosen) return canRun(chosen) ? chosen : undefined;
  return (usual[process.platform] ?? usual['linux']!).flatMap(places).find(canRun);
}

function places(name: string): string[] {
  if (isAbsolute(name)) return [name];
  const { PATH = '', PROGRAMFILES, LOCALAPPDATA, 'PROGRAMFILES(X86)': PROGRAMFILES_X86 } = process.env;
  const folders =
    process.platform === 'win32'
      ? [PROGRAMFILES, PROGRAMFILES_X86, LOCALAPPDATA]
      : [...PATH.split(delimiter), '/snap/bin'];
  return folders.flatMap((folder) => (folder ? [join(folder, name)] : []));
}

function canRun(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
