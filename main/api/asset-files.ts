import type { Api } from '#bridge/api';
import type { Log } from '../log.ts';
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';

const imageTypes: Record<string, string> = {
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
};

/** Functions that read the pictures and templates in the program's folder. A path can't lead out of this folder. */
export function assetFiles(folder: string, log: Log) {
  /** Screens name a picture after a value of the result. When the value is missing, they ask for "undefined". */
  const picturePath = (path: string) => normalize(`/${path.replace('undefined', 'Unknown')}`);

  function findFile(kind: string, relativePath: string, path: string): string {
    const fullPath = join(folder, path);
    if (existsSync(fullPath)) return fullPath;
    log.error(`${kind} file not found: ${relativePath} (fullPath: ${fullPath})`);
    throw new Error(`${kind} file not found: ${relativePath}`);
  }

  return {
    /** Returns an address that the page can load. */
    async getAssetImagePath(relativePath) {
      const path = normalize(`/${relativePath}`);
      findFile('Image', relativePath, path);
      return `/assets${path.replaceAll('\\', '/')}`;
    },
    async getAssetImageBase64(relativePath) {
      const path = findFile('Image', relativePath, picturePath(relativePath));
      const type = imageTypes[extname(path).toLowerCase()] ?? 'image/png';
      return `data:${type};base64,${await readFile(path, 'base64')}`;
    },
    getAssetTemplate: async (relativePath) =>
      readFile(findFile('Template', relativePath, normalize(`/${relativePath}`)), 'utf8'),
  } satisfies Partial<Api>;
}
