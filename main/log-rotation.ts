import { createReadStream, createWriteStream, renameSync } from 'node:fs';
import { readdir, rename, rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { createGzip } from 'node:zlib';

const MAX_BACKUPS = 3;
/** Ends the name of a backup that is not whole yet, or never will be. */
export const UNFINISHED_ENDING = '.part';

/** Puts a full log aside at once, and makes it a backup when earlier ones are done. */
export function rotate(path: string, earlier: Promise<void>): Promise<void> {
  const now = (performance.timeOrigin + performance.now()).toFixed(3); // no two have the same name
  renameSync(path, `${path}.${now}`);
  return earlier.then(() => compressAll(path)).catch(() => {});
}

/** Also those that the program had put aside when it was killed or the disk was full, oldest first. */
async function compressAll(path: string) {
  const folder = dirname(path);
  const start = `${basename(path)}.`;
  const isAside = (name: string) =>
    name.startsWith(start) && !name.endsWith('.gz') && !name.endsWith(UNFINISHED_ENDING);
  for (const name of (await readdir(folder)).filter(isAside).sort())
    await compress(path, join(folder, name)).catch(() => {}); // a log that can't be kept must not end the program
}

/** Makes it `<path>.1.gz`. The oldest backup goes. */
async function compress(path: string, aside: string) {
  await pipeline(createReadStream(aside), createGzip(), createWriteStream(path + UNFINISHED_ENDING));
  for (let number = MAX_BACKUPS - 1; number > 0; number--)
    await rename(`${path}.${number}.gz`, `${path}.${number + 1}.gz`).catch(() => {}); // fewer backups so far
  await rename(path + UNFINISHED_ENDING, `${path}.1.gz`);
  await rm(aside);
}
