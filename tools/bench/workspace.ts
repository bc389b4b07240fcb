// How quickly the results grid responds in a project of 30,000 results.
import { startBusyProgram } from './busy-program/busy-program.ts';
import { responseMs, copyRowsMs } from './busy-program/timings.ts';
import { median, print, wanted, yardstick } from './figures.ts';

const RESULTS = 30_000;
const program = await startBusyProgram({ Ring: RESULTS });
const { page } = program;
await page.click('treeitem', 'Ring');
await page.see(`Ring ${RESULTS - 1}`);
await new Promise((resolve) => setTimeout(resolve, 5000)); // the measured values come after the rows
const compare = yardstick('30,000 rows copied through JSON in the page', await copyRowsMs(page));

const grid = `document.querySelector('app-results-grid')`;
const row = (index: number) => `${grid}.querySelector('[row-index="${index}"] [col-id=common_location]')`;

let index = 1;
for (const [tab, contents] of [
  ['Measurements', ''],
  ['Configuration', `&& document.querySelector('app-config-section')`],
] as const) {
  await page.click('tab', new RegExp(tab));
  const details: number[] = [];
  for (const end = index + 20; index < end; index++) {
    const shown = `document.querySelector('app-test-detail-meas-info [title="Ring ${RESULTS - 1 - index}"]')`;
    await page.evaluate(`${row(index)}.scrollIntoView({ block: 'center' })`);
    details.push(await responseMs(page, `${row(index)}.click()`, shown + contents));
  }
  compare(`${tab} of a selected result`, median(details), 150);
  compare('… the slowest of them', Math.max(...details), 150);
}

const sort = `${grid}.querySelector('[col-id=common_location] .ag-header-cell-label').click()`;
const first = (label: string) => `${row(0)}?.textContent === '${label}'`;
await page.evaluate(`${grid}.querySelector('.ag-grid-viewport').scrollTop = 0`);
compare('Sorted by label', await responseMs(page, sort, first('Ring 0')), 500);
compare('… the other way round', await responseMs(page, sort, first(`Ring ${RESULTS - 1}`)), 500);

const selectAll = `${grid}.querySelector('.ag-header-select-all input').click()`;
const isShown = (text: string) => `document.querySelector('app-test-detail-tabs').textContent.includes('${text}')`;
compare(
  'All selected',
  await responseMs(page, selectAll, isShown(`${RESULTS.toLocaleString('en')} results selected`)),
  300,
);
compare('… and none', await responseMs(page, selectAll, isShown('Select a result')), 300);

/** The frames per second while scrolling, and the number of frames in which a row was missing. */
const { rate, gaps } = await page.evaluate<{ rate: number; gaps: number }>(`(async () => {
  const viewport = ${grid}.querySelector('.ag-grid-viewport');
  const { left, top, bottom } = viewport.getBoundingClientRect();
  const isDrawn = (y) => document.elementFromPoint(left + 100, y)?.closest('.ag-row')?.textContent;
  let frames = 0;
  let gaps = 0;
  const start = performance.now();
  while (performance.now() - start < 3000) {
    await new Promise(requestAnimationFrame);
    viewport.scrollTop += 100;
    await new Promise((resolve) => setTimeout(resolve)); // until the frame has been drawn
    frames++;
    if (![top + 60, (top + bottom) / 2, bottom - 30].every(isDrawn)) gaps++;
  }
  return { rate: (frames * 1000) / (performance.now() - start), gaps };
})()`);
print('Scrolled by 100 pixels a frame', `${rate.toFixed(0)} frames a second`, `${gaps} with a gap`, wanted(50));

// Changes the label of each result. At the end the grid reads its rows again.
const dialog = `document.querySelector('mat-dialog-container')`;
const button = (name: string) =>
  `[...${dialog}.querySelectorAll('button')].find(({ textContent }) => textContent.trim() === '${name}').click()`;
await page.evaluate(`{ ${grid}.querySelector('.ag-grid-viewport').scrollTop = 0; ${selectAll}; }`);
await page.click('gridcell', `Ring ${RESULTS - 1}`, { button: 'right' });
await page.click('menuitem', 'Edit label');
await page.fill('textbox', 'Replace with', 'Fibre ###5');
await page.placeOf('button', 'Preview'); // waits until it can be clicked
compare(
  'Preview of new labels',
  await responseMs(page, button('Preview'), `${dialog}.textContent.includes('Fibre 00001')`),
  300,
);
const progressMs = await responseMs(page, button('Submit'), `${dialog}.textContent.includes('1,000 of')`);
compare('First progress', progressMs, 500);
const restMs = await responseMs(page, '', `!${dialog}`);
compare('New labels for all', progressMs + restMs, 6000);
await program.close();
