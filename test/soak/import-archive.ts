// Imports an archive again and again, until it is killed: node import-archive.ts <folder> <archive>
import { openProjects } from '../../main/projects/database.ts';
import { silentHost } from '../silent-host.ts';

const [folder = '', archive = ''] = process.argv.slice(2);
const { members } = await openProjects({ folder, ...silentHost });
console.log('begun');
for (;;) await members.importProject(archive);
