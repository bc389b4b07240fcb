// npm run soak: kills the program at random moments of its work with the database; another number of times may follow.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { killRounds } from '#test/soak/kill-rounds';

const rounds = Number(process.argv[2] ?? 300);
const folder = mkdtempSync(join(tmpdir(), 'soak-'));
await killRounds(folder, rounds, (round, kept) => {
  if (round % 10 === 0) console.log(`Killed ${round} times; ${kept} results as they were acknowledged`);
});
rmSync(folder, { recursive: true });
