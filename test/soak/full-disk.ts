import { spawnSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { isRefused } from '#bridge/replies';
import { otdrDocument } from '#test/builders/otdr-document';
import { openProjects } from '../../main/projects/database.ts';
import { silentHost } from '../silent-host.ts';
import { storeResults } from '../store-results.ts';

const RESULTS = 30;
const SOURCE_BYTES = 4_000_000;

/**
 * Imports an archive of 120 MB on a disk of 150 MB, where too little space would stay free. Kills each import, and then
 * checks that a new one is refused and leaves nothing behind.
 */
export async function fullDiskRounds(folder: string, rounds: number): Promise<void> {
  const disk = join(folder, 'disk');
  mkdirSync(disk);
  // `unshare` lets every user mount a disk in memory, which only its own processes see.
  const mount = 'mount -t tmpfs -o size=150m none "$0" && exec "$@"';
  const script = join(import.meta.dirname, 'on-small-disk.ts');
  const work = [process.execPath, script, disk, await largeArchive(folder), String(rounds)];
  const { status } = spawnSync('unshare', ['-rm', 'sh', '-c', mount, disk, ...work], { stdio: 'inherit' });
  if (status !== 0) throw new Error(`The rounds on a small disk ended with ${status}`);
}

async function largeArchive(folder: string): Promise<string> {
  const { members, context, close } = await openProjects({ folder: join(folder, 'large'), ...silentHost });
  const project = await members.createProject('Large', {});
  if (isRefused(project)) throw new Error(project.message);
  const cdm = otdrDocument({ samples: 50 });
  for (let result = 0; result < RESULTS; result++)
    await storeResults(context, [{ cdm, ancestors: [project.id], source: randomBytes(SOURCE_BYTES) }]);
  const archived = await members.exportProject(project.id, folder, 'large.lzp', false);
  if (archived !== 'success') throw new Error(archived.error);
  await close();
  return join(folder, 'large.lzp');
}
