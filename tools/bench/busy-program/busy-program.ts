import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { TestProgram } from '#test/program';
import { silentHost } from '#test/silent-host';
import { openProjects, type Projects } from '../../../main/projects/database.ts';
import { storeManyResults } from './store-many-results.ts';

/** Starts the whole program with projects that have this many results each. */
export const startBusyProgram = (projects: Readonly<Record<string, number>>) =>
  startProgramOver(async (database) => {
    for (const [name, results] of Object.entries(projects)) await storeManyResults(database, name, results);
  });

/**
 * Starts the whole program with what `fill` stores. This also creates the browser profile, so a restart is as quick as
 * on most days.
 */
export async function startProgramOver(fill: (database: Projects) => Promise<void>): Promise<TestProgram> {
  const folder = await mkdtemp(join(tmpdir(), 'busy-program-'));
  const database = await openProjects({ folder: join(folder, 'database'), ...silentHost });
  await fill(database);
  await database.close();
  const program = await TestProgram.start({ folder });
  await program.page.see('My project');
  return program;
}
