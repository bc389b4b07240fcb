// How soon the first page is usable, and how soon the grid shows another project. Each project has 30,000 results.
import type { Page } from '#test/page';
import { startBusyProgram } from './busy-program/busy-program.ts';
import { responseMs, copyRowsMs } from './busy-program/timings.ts';
import { median, yardstick } from './figures.ts';

const RESULTS = 30_000;
const treeItem = (project: string) => `document.querySelector('[role=treeitem][aria-label="${project}"]')`;
const newestRow = (project: string) =>
  `document.querySelector('app-results-grid [row-index="0"]')?.textContent.includes('${project} ${RESULTS - 1}')`;
const open = (page: Page, project: string) => responseMs(page, `${treeItem(project)}.click()`, newestRow(project));

const program = await startBusyProgram({ Ring: RESULTS, Backbone: RESULTS });
const compare = yardstick('30,000 rows copied through JSON in the page', await copyRowsMs(program.page));

await program.program.stop();
const start = performance.now();
await program.restartAtOnce();
await program.page.until('the projects', () => program.page.evaluate(`!!${treeItem('Ring')}`));
compare('From the start to the first page', performance.now() - start, 1000);

const { page } = program;
compare('30,000 rows from the host stand in the grid', await open(page, 'Ring'), 1500);
compare('… and those of another project', await open(page, 'Backbone'), 1500);
const switches: number[] = [];
for (const project of ['Ring', 'Backbone', 'Ring', 'Backbone', 'Ring']) switches.push(await open(page, project));
compare('Back to a project that was open before', median(switches), 200);
await program.close();
