// How long the program takes to start, and the screens to call the host, compared with what the browser alone needs.
import { execFileSync } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { writeBridgePage } from '#test/bridge-page';
import { Page } from '#test/page';
import { TestProgram } from '#test/program';
import { answerCalls } from '../../main/window/answer-calls.ts';
import { findBrowser } from '../../main/window/find-browser.ts';
import { MainWindow } from '../../main/window/main-window.ts';
import { inMs, print, timed } from './figures.ts';

const folder = await mkdtemp(join(tmpdir(), 'lumatrace-bench-'));
await writeBridgePage(folder);
const bytes = new Uint8Array(10_000_000).fill(7);
const rows = Array.from({ length: 30_000 }, (_, id) => ({ id, name: `Fibre ${id}`, text: 'x'.repeat(500) }));
const objects = { api: { one: async () => 1, bytes: async () => bytes, rows: async () => rows } };

const openBarePage = async () => {
  const window = new MainWindow({
    program: findBrowser() ?? '',
    profile: join(folder, 'profile'),
    pages: folder,
    visible: false,
    size: { width: 1200, height: 800 },
  });
  await window.open(answerCalls(objects));
  const page = new Page(window);
  await page.until('the bridge', () => page.evaluate('typeof callHost === "function"'));
  return { window, page };
};
await (await openBarePage()).window.close(); // creates the browser profile, and fills the disk cache
const startOfPage = performance.now();
const { window, page } = await openBarePage();
const barePageMs = performance.now() - startOfPage;

const evaluateMs = await timed(async () => {
  for (let count = 0; count < 1000; count++) await page.evaluate('1');
});
const callsMs = await timed(() =>
  page.evaluate(`(async () => { for (let count = 0; count < 1000; count++) await callHost('api', 'one', []); })()`),
);
print(
  'calls a second, one after the other',
  Math.round(1e6 / callsMs).toString(),
  `${(evaluateMs / callsMs).toFixed(2)} of the protocol's own`,
);
const copyMs = await timed(async () => Buffer.from(Buffer.from(bytes).toString('base64'), 'base64'));
const bytesMs = await timed(() => page.evaluate(`callHost('api', 'bytes', []).then(({ length }) => length)`));
print('answer of 10 MB', inMs(bytesMs), `${(bytesMs / copyMs).toFixed(1)} times its base64`);
const rowsMs = await timed(() => page.evaluate(`callHost('api', 'rows', []).then(({ length }) => length)`));
const jsonMs = await timed(async () => JSON.parse(JSON.stringify(rows)));
print('answer of 30,000 rows, 16 MB', inMs(rowsMs), `${(rowsMs / jsonMs).toFixed(1)} times its JSON`);
await window.close();
await rm(folder, { recursive: true, force: true, maxRetries: 5 });

const setUp = async () => execFileSync('node', ['tools/setup.js']);
await setUp();
const setupMs = await timed(setUp);
print('set-up with nothing to do', inMs(setupMs), `${(setupMs / barePageMs).toFixed(2)} of an empty page`);
const program = await TestProgram.start();
await program.restart();
const startMs = await timed(() => program.restartAtOnce());
print('restart of the program', inMs(startMs), `${(startMs / barePageMs).toFixed(2)} of an empty page`);
const usableMs = await timed(() => program.page.see('Projects'));
const paintMs = await program.page.evaluate<number>(
  "performance.getEntriesByName('first-contentful-paint')[0].startTime",
);
print('… and the screens usable', inMs(startMs + usableMs), `first paint ${inMs(paintMs)} after its page began`);

const cpuSeconds = async () => {
  const { processInfo } = await program.program.window.devtools.send('SystemInfo.getProcessInfo');
  return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, process.cpuUsage().user / 1e6);
};
await new Promise((resolve) => setTimeout(resolve, 3000));
const before = await cpuSeconds();
await new Promise((resolve) => setTimeout(resolve, 5000));
print('processor time when idle', `${(((await cpuSeconds()) - before) * 20).toFixed(1)} %`, 'of one core');
await program.close();
