import type { Page } from '#test/page';
import { TestProgram } from '#test/program';
import { responseMs, copyRowsMs } from '../busy-program/timings.ts';
import { median, yardstick } from '../figures.ts';

const LABELS = 10_000;
const isShown = (text: string) => `document.body.innerText.includes('${text}')`;
const press = (name: string) =>
  `[...document.querySelectorAll('button')].findLast((it) => it.innerText.trim() === '${name}').click()`;
const cell = (index: number, column: string) =>
  `document.querySelector('mat-dialog-container [row-index="${index}"] [col-id="${column}"]')`;

/**
 * Measures the pages of jobs. The folder holds the database, with many jobs named "Ring-0" and so on; it is removed
 * afterwards.
 */
export async function measureJobPages(folder: string) {
  const program = await TestProgram.start({ folder });
  await program.page.click('link', 'Job Manager');
  await program.page.see('of Ring-0');
  await program.restart(); // now the browser profile exists already, as on most days
  const { page } = program;
  await page.see('My project');
  const compare = yardstick('30,000 rows copied through JSON in the page', await copyRowsMs(page));

  compare('The page of the jobs', await responseMs(page, press('Job Manager'), isShown('of Ring-0')), 500);
  const selections: number[] = [];
  for (let index = 1; index < 15; index++) {
    const row = `document.querySelector('kit-table [row-index="${index}"] [col-id=name]')`;
    selections.push(await responseMs(page, `${row}.click()`, isShown(`of Ring-${index}`)));
  }
  compare('The tests of a selected job', median(selections), 100);
  await measureLabels(page, compare);
  await program.close();
}

async function measureLabels(page: Page, compare: ReturnType<typeof yardstick>) {
  await page.click('button', 'Edit labels');
  await page.see('Labels: 400');
  await page.click('switch', 'New labels replace the list');
  // replaces the file dialog of the system
  await page.evaluate(`HTMLInputElement.prototype.click = function () {
    const lines = Array.from({ length: ${LABELS} }, (_, at) => 'F' + at + ',Kirkbrae');
    const chosen = new DataTransfer();
    chosen.items.add(new File([lines.join('\\n')], 'labels.csv'));
    this.files = chosen.files;
    this.onchange();
  }`);
  compare('10,000 labels from a CSV file', await responseMs(page, press('Import'), isShown('Labels: 10,000')), 300);

  compare(
    '… one edited',
    await medianOfFive(async (index) => {
      await page.click('gridcell', `F${index}`, { count: 2 });
      await page.press('Control+a');
      await page.type(`G${index}`);
      const enter = `new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })`;
      return responseMs(page, `document.activeElement.dispatchEvent(${enter})`, isShown(`G${index}`));
    }),
    50,
  );
  compare(
    '… one deleted',
    await medianOfFive(async (index) => {
      await page.click('gridcell', `G${index}`);
      await page.click('button', 'Delete');
      return responseMs(page, press('Ok'), isShown(`Labels: ${(LABELS - 1 - index).toLocaleString('en')}`));
    }),
    50,
  );
  compare('… one dragged: the longest wait', await medianOfFive(() => dragFirst(page)), 50);
  compare('… saved into the job', await responseMs(page, press('Save to Job'), `!${isShown('Label list')}`), 300);
}

async function medianOfFive(measure: (index: number) => Promise<number>) {
  const times: number[] = [];
  for (let index = 0; index < 5; index++) times.push(await measure(index));
  return median(times);
}

/** Drags the first row two rows down. Returns the longest time for which the page was blocked. */
async function dragFirst(page: Page) {
  const { label, ...from } = await page.evaluate<{ label: string; x: number; y: number }>(`(() => {
    window.longest = 0;
    let last = performance.now();
    const channel = new MessageChannel();
    channel.port1.onmessage = () => {
      const now = performance.now();
      longest = Math.max(longest, now - last);
      last = now;
      channel.port2.postMessage(0);
    };
    channel.port2.postMessage(0);
    window.stopWatching = () => channel.port1.close();
    const { x, y, width, height } = ${cell(0, 'drag')}.querySelector('.ag-drag-handle').getBoundingClientRect();
    return { label: ${cell(0, 'label')}.textContent, x: x + width / 2, y: y + height / 2 };
  })()`);
  await page.drag(from, { x: from.x, y: from.y + 60 });
  await page.until('the new order', () => page.evaluate(`${cell(0, 'label')}.textContent !== '${label}'`));
  return page.evaluate<number>('stopWatching(), longest');
}
