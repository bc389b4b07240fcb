// How long the project database takes with 10,000 results, or with another number: npm run bench -- database 30000
import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const [results = '10000'] = process.argv.slice(2);
const folder = mkdtempSync(join(tmpdir(), 'database-bench-'));
const run = (script: string, ...options: string[]) => {
  const file = join(import.meta.dirname, 'database', script);
  const { status } = spawnSync(process.execPath, [file, folder, ...options], { stdio: 'inherit' });
  if (status !== 0) process.exitCode = 1;
};
try {
  run('fill.ts', results);
  run('archive.ts');
  run('read.ts'); // a new process, so that nothing is in memory yet
} finally {
  rmSync(folder, { recursive: true });
}
