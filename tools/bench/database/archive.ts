// node archive.ts <folder>: archives the project of a filled database, removes it and imports it again
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { silentHost } from '#test/silent-host';
import { openProjects } from '../../../main/projects/database.ts';
import { inSeconds, print } from '../figures.ts';
import { blockedNote, observe } from './observe.ts';

const [folder = ''] = process.argv.slice(2);
const { members, close } = await openProjects({ folder, ...silentHost });
const project = (await members.getAllProjects()).find(({ name }) => name === 'Bench');

const archived = await observe(() => members.exportProject(project?._id ?? '', folder, 'bench.lzp', true));
if (archived.result !== 'success') throw new Error(archived.result.error);
const path = join(folder, 'bench.lzp');
const sizeMb = Math.round(statSync(path).size / 2 ** 20);
print(`Archived and removed, ${sizeMb} MB`, inSeconds(archived.ms), blockedNote(archived.blockedMs));

// Simulates a user who goes on working: they write to the database during the import.
let changed: Promise<unknown> | undefined;
const working = setInterval(() => {
  changed = members.setAppSettings({ theme: 'light' });
}, 20);
const imported = await observe(() => members.importProject(path));
clearInterval(working);
await changed;
if (!imported.result || 'error' in imported.result) throw new Error(imported.result?.error);
print('Brought back', inSeconds(imported.ms), blockedNote(imported.blockedMs));
await close();
