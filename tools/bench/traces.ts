// How smoothly the trace chart moves, and how soon it shows a result, in a browser without a window. Then how soon the
// whole program shows an edit, and how long the pictures of a report take.
import { otdrDocument } from '#test/builders/otdr-document';
import { openBenchPage } from './bench-page.ts';
import { inMs, median, print, wanted } from './figures.ts';
import { measureEdits, measurePictures } from './trace-page/edits-and-pictures.ts';

const launchKm = 1;
const results = {
  'two traces of 30,000 samples': otdrDocument({ launchKm, samples: 30_000 }),
  'four traces of 200,000 samples': otdrDocument({
    launchKm,
    samples: 200_000,
    serialNumber: 'DM-20001',
    wavelengthsNm: [1310, 1490, 1550, 1625],
  }),
};
const files = Object.fromEntries(Object.entries(results).map(([name, document]) => [`${name}.json`, document]));
const { page, window, close } = await openBenchPage('trace-page', files);

for (const name of Object.keys(results)) {
  const times: number[] = [];
  for (let run = 0; run < 7; run++) times.push(await page.evaluate<number>(`show(${JSON.stringify(name)})`));
  const [first, ...others] = times;
  print(`${name}: on screen`, inMs(median(others)), `the first time ${inMs(first!)}`, wanted('150 ms'));
}

type Mouse = 'mousePressed' | 'mouseMoved' | 'mouseReleased' | 'mouseWheel';
const mouse = (type: Mouse, x: number, y: number, deltaY = 0) =>
  window.devtools.send(
    'Input.dispatchMouseEvent',
    { type, x, y, button: type === 'mouseWheel' ? 'none' : 'left', clickCount: 1, deltaX: 0, deltaY },
    window.session,
  );

/** Repeats a step of a gesture for two seconds, and prints the frames per second. */
async function measure(gesture: string, step: (count: number) => Promise<unknown>) {
  await page.evaluate('void (globalThis.framesPerSecond = countFrames())');
  const end = Date.now() + 2000;
  for (let count = 0; Date.now() < end; count++) {
    await step(count);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  const rate = await page.evaluate<number>('framesPerSecond()');
  print(`… ${gesture}`, `${rate.toFixed(0)} frames a second`, wanted(50));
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

await close();
await measureEdits(results);
measurePictures(results['two traces of 30,000 samples']);
