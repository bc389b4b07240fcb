// Kills imports of an archive that is too large for a disk: node on-small-disk.ts <folder on it> <archive> <rounds>
import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { statfsSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { isRefused } from '#bridge/replies';
import { openProjects } from '../../main/projects/database.ts';
import { finishRemovals } from '../../main/projects/remove/remove-project.ts';
import { silentHost } from '../silent-host.ts';

const [folder = '', archive = '', rounds = '1'] = process.argv.slice(2);
const freeMb = () => {
  const { bavail, bsize } = statfsSync(folder);
  return (bavail * bsize) / 2 ** 20;
};

let leastFreeMb = Infinity;
for (let round = 1; round <= Number(rounds); round++) {
  const importing = spawn(process.execPath, [join(import.meta.dirname, 'import-archive.ts'), folder, archive], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(importing, 'exit');
  await once(importing.stdout, 'data');
  for (const end = Date.now() + Math.random() * 3000; Date.now() < end; await wait(5))
    leastFreeMb = Math.min(leastFreeMb, freeMb());
  importing.kill('SIGKILL');
  assert.equal((await ended)[1], 'SIGKILL', 'the import ended by itself');

  const { members, context, close } = await openProjects({ folder, ...silentHost });
  await finishRemovals(context.store);
  assert.equal(
    await context.store.read((reading) => reading.count({ type: 'result' })),
    0,
    'invisible results are left',
  );
  const project = await members.createProject('Ring', {});
  assert.ok(!isRefused(project) && (await members.deleteProject(project.id)).success);
  const reply = await members.importProject(archive);
  assert.deepEqual(reply, { error: 'The disk is full. Nothing was changed.' });
  assert.equal((await members.getAllProjects()).length, 1);
  await close();
}
console.log(`Imports killed on a disk that was too small: ${rounds}; least room left: ${leastFreeMb.toFixed(0)} MB`);
