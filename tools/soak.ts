// npm run soak [-- rounds]: kills the program at random moments while it works with the database, and checks that
// nothing is lost. Then it tries imports on a full disk, and harmful files.
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fullDiskRounds } from '#test/soak/full-disk';
import { killRounds } from '#test/soak/kill-rounds';

/** Scripts that try harmful data from outside. Each runs in a separate process, and measures its memory. */
const hostileScripts = ['hostile-files.ts', 'hostile-round.ts', 'hostile-cloud.ts', 'hostile-instrument.ts'];

const rounds = Number(process.argv[2] ?? 300);
const folder = mkdtempSync(join(tmpdir(), 'soak-'));
let killed = 0;
let archiving = 0;
await killRounds(folder, rounds, (acknowledged) => {
  killed++;
  if (acknowledged.archiving) archiving++;
  if (killed % 10) return;
  console.log(`Killed ${killed} times, ${archiving} of them while a project was archived or brought back;`);
  console.log(`  ${acknowledged.kept.size} results as they were acknowledged`);
});

if (process.platform === 'linux') {
  await fullDiskRounds(folder, Math.ceil(rounds / 30));
  const files = join(folder, 'hostile');
  mkdirSync(files);
  for (const script of hostileScripts) {
    const { status } = spawnSync(process.execPath, [join('test/soak', script), files], { stdio: 'inherit' });
    if (status !== 0) process.exitCode = 1;
  }
} else console.log('The rounds with a full disk and hostile files need Linux.');
rmSync(folder, { recursive: true });
