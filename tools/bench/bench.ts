// npm run bench -- window screens: runs `window.ts` and `screens.ts` beside this file, one after the other. Without a
// name it runs all benches.
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';

const all = readdirSync(import.meta.dirname)
  .filter((file) => file.endsWith('.ts') && !['bench.ts', 'bench-page.ts', 'figures.ts'].includes(file))
  .map((file) => file.slice(0, -3));
const words = process.argv.slice(2);
/** Numbers are options, which are passed on to the benches. */
const options = words.filter((word) => !Number.isNaN(Number(word)));
const wanted = words.filter((word) => !options.includes(word));
const unknown = wanted.find((name) => !all.includes(name));
if (unknown) {
  console.error(`There is no bench "${unknown}", only: ${all.join(', ')}`);
  process.exit(1);
}
// Node keeps compiled code in this folder, as it does for the program and its worker threads.
const env = { NODE_COMPILE_CACHE: join(import.meta.dirname, '../../node_modules/.cache/host'), ...process.env };
for (const name of wanted.length ? wanted : all) {
  console.log(`\n${name}`);
  const { status } = spawnSync(process.execPath, [join(import.meta.dirname, `${name}.ts`), ...options], {
    env,
    stdio: 'inherit',
  });
  if (status !== 0) process.exitCode = 1;
}
