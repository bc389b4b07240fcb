// npm run soak: kills the program at random moments of its work with the database; another number of times may follow.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { killRounds } from '#test/soak/kill-rounds';

const rounds = Number(process.argv[2] ?? 300);
const folder = mkdtempSync(join(tmpdir(), 'soak-'));
let [killed, archiving] = [0, 0];
await killRounds(folder, rounds, (acknowledged) => {
  killed++;
  if (acknowledged.archiving) archiving++;
  if (killed % 10) return;
  console.log(`Killed ${killed} times, ${archiving} of them while a project was archived or brought back;`);
  console.log(`  ${acknowledged.kept.size} results as they were acknowledged`);
});
rmSync(folder, { recursive: true });
