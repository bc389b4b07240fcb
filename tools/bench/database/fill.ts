// node fill.ts <folder> <number of results>: imports results from files, as the import dialog does
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isRefused } from '#bridge/replies';
import { otdrDocument } from '#test/builders/otdr-document';
import { silentHost } from '#test/silent-host';
import { openProjects } from '../../../main/projects/database.ts';
import { print } from '../figures.ts';
import { blockedNote, observe } from './observe.ts';

const [folder = '', results = ''] = process.argv.slice(2);
const FILES_PER_IMPORT = 1000;
const template = JSON.stringify(otdrDocument({ samples: 15_500, testTime: 'TIME' }));
const timeOf = (at: number) => new Date(Date.UTC(2026, 0, 1) + at * 60_000).toISOString();

const { members, close } = await openProjects({ folder, ...silentHost });
const project = await members.createProject('Bench', {});
if (isRefused(project)) throw new Error(project.message);

const files = join(folder, 'files');
let totalMs = 0;
let longestBlockMs = 0;
let succeeded = 0;
for (let begin = 0; begin < Number(results); begin += FILES_PER_IMPORT) {
  mkdirSync(files);
  const paths = Array.from({ length: FILES_PER_IMPORT }, (_, index) => join(files, `result-${begin + index}.json`));
  for (const [index, path] of paths.entries()) writeFileSync(path, template.replaceAll('TIME', timeOf(begin + index)));
  const node = await members.addProjectFolder(`Folder ${begin}`, project.id, project.id);
  if (isRefused(node)) throw new Error(node.message);
  const { result, ms, blockedMs } = await observe(() => members.addMultipleResultFiles(project.id, node.id, paths));
  totalMs += ms;
  longestBlockMs = Math.max(longestBlockMs, blockedMs);
  succeeded += result.succeeded;
  rmSync(files, { recursive: true });
}
const perSecond = Math.round((succeeded * 1000) / totalMs);
print(
  `Import of ${succeeded} results of ${Math.round(template.length / 1000)} KB`,
  `${perSecond} a second`,
  blockedNote(longestBlockMs),
);
await close();
