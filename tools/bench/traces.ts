// How smoothly the trace chart moves, and how soon a result stands on screen: the real chart in a browser without a window.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { otdrDocument } from '#test/builders/otdr-document';
import { Page } from '#test/page';
import { findBrowser, noBrowser } from '../../main/window/find-browser.ts';
import { MainWindow } from '../../main/window/main-window.ts';

const folder = mkdtempSync(join(tmpdir(), 'lumatrace-traces-'));
const pages = join(folder, 'browser');
const source = 'tools/bench/trace-page';
execFileSync(
  'ng',
  ['build', '--browser', `${source}/page.ts`, '--ts-config', `${source}/tsconfig.json`, '--output-path', folder],
  { stdio: ['ignore', 'ignore', 'inherit'] },
);
const launchKm = 1;
const results = {
  'two traces of 30,000 samples': otdrDocument({ launchKm, samples: 30_000 }),
  'four traces of 200,000 samples': otdrDocument({
    launchKm,
    samples: 200_000,
    wavelengthsNm: [1310, 1490, 1550, 1625],
  }),
};
for (const [name, document] of Object.entries(results))
  writeFileSync(join(pages, `${name}.json`), JSON.stringify(document));

const program = findBrowser();
if (!program) throw new Error(noBrowser());
const size = { width: 1280, height: 800 };
const window = new MainWindow({ program, profile: join(folder, 'profile'), pages, visible: false, size });
await window.open(() => Promise.reject(new Error('Here is no host')));
const page = new Page(window);
await page.until('the chart', () => page.evaluate('!!globalThis.show'));

for (const name of Object.keys(results)) {
  const times: number[] = [];
  for (let run = 0; run < 7; run++) times.push(await page.evaluate<number>(`show(${JSON.stringify(name)})`));
  const [first, ...others] = times;
  const median = others.sort((a, b) => a - b)[3]!;
  console.log(`${name}: on screen after ${median.toFixed(0)} ms, the first time ${first!.toFixed(0)} ms (wanted: 150)`);
}

type Mouse = 'mousePressed' | 'mouseMoved' | 'mouseReleased' | 'mouseWheel';
const mouse = (type: Mouse, x: number, y: number, deltaY = 0) =>
  window.devtools.send(
    'Input.dispatchMouseEvent',
    { type, x, y, button: type === 'mouseWheel' ? 'none' : 'left', clickCount: 1, deltaX: 0, deltaY },
    window.session,
  );

/** Repeats a step of a gesture for two seconds. */
async function measure(gesture: string, step: (count: number) => Promise<unknown>) {
  await page.evaluate('void (globalThis.stop = countFrames())');
  for (let [count, end] = [0, Date.now() + 2000]; Date.now() < end; count++) {
    await step(count);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  console.log(
    `  ${gesture.padEnd(10)} ${(await page.evaluate<number>('stop()')).toFixed(0)} frames a second (wanted: 50)`,
  );
}
async function drag(gesture: string, x: number, y: number) {
  await mouse('mouseMoved', x, y);
  await mouse('mousePressed', x, y);
  await measure(gesture, (count) => mouse('mouseMoved', x + 80 * Math.sin(count / 12), y + 40));
  await mouse('mouseReleased', x, y + 40);
}

const marker = await page.placeOf('slider', 'Marker c');
await drag('marker', marker.x, marker.y);
await page.click('button', 'Zoom');
await measure('wheel', (count) => mouse('mouseWheel', 400, 300, count % 24 < 12 ? -100 : 100));
await drag('rectangle', 400, 300);
await drag('pan', 400, 300);

await window.close();
await rm(folder, { recursive: true, force: true, maxRetries: 5 });
