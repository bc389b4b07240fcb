// How many hollow-core links are measured and merged in a second, and how exact the loss profiles are.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { isRefused } from '#bridge/replies';
import { hollowCorePair } from '#test/builders/hollow-core-pair';
import { measureAccuracy } from '#test/hollow-core-accuracy';
import { silentHost } from '#test/silent-host';
import { openProjects } from '../../main/projects/database.ts';
import { blockedNote, observe } from './database/observe.ts';
import { inMs, print, wanted } from './figures.ts';

const folder = mkdtempSync(join(tmpdir(), 'hollow-core-bench-'));
const { members, close } = await openProjects({ folder, ...silentHost });
const project = await members.createProject('Bench', {});
if (isRefused(project)) throw new Error(project.message);
const { id: node } = project;

async function storePair(seed: number, samples: number): Promise<[string, string]> {
  const testTime = new Date(Date.UTC(2026, 0, 1) + seed * 60_000).toISOString();
  const [a, b] = hollowCorePair(seed, { samples, testTime });
  const add = async (name: string, cdm: typeof a) => (await members.addResultFile(name, node, node, cdm, '')).id ?? '';
  return [await add(`${seed}_A-B.json`, a), await add(`${seed}_B-A.json`, b)];
}
async function merge(pairs: readonly [string, string][]): Promise<void> {
  for (const pair of pairs) {
    const { type, message } = await members.mergeHollowCore(node, node, pair);
    if (type === 'ERROR') throw new Error(String(message));
  }
}

const pairs: [string, string][] = [];
for (let seed = 0; seed < 100; seed++) pairs.push(await storePair(seed, 14_000));
await merge(pairs.slice(0, 5)); // starts the workers
const lengths = await observe(async () => {
  for (const [id] of pairs) await members.measureHollowCore(id);
});
print(
  'Lengths of 14,000 samples',
  `${Math.round(1e5 / lengths.ms)} a second`,
  wanted(100),
  blockedNote(lengths.blockedMs),
);
const merged = await observe(() => merge(pairs));
print('Pairs of 14,000 samples', `${(1e5 / merged.ms).toFixed(1)} a second`, wanted(15), blockedNote(merged.blockedMs));
const long = await storePair(100, 200_000);
const one = await observe(() => merge([long]));
print('A pair of 200,000 samples', inMs(one.ms), wanted('600 ms'), blockedNote(one.blockedMs));
await close();
rmSync(folder, { recursive: true });

console.log('\n300 generated links');
for (const { what, measured, wanted: bound, isMet } of measureAccuracy(300))
  print(what, measured.toFixed(3), wanted(`${bound}${isMet ? '' : ', MISSED'}`));
