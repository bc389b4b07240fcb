// What a look for instruments costs while nothing new is plugged in, and how soon one that was is known.
import type { TestContext } from 'node:test';
import { playedBench } from '#test/instruments/played-bench';
import { startInstruments } from '#test/instruments/start-instruments';
import { computerUsb } from '../../main/instruments/usb.ts';
import { median } from './busy-program/timings.ts';

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

const usb = computerUsb('0000');
const looks: number[] = [];
for (let look = 0; look < 100; look++) looks.push(await timed(() => usb.ports().catch(() => {}))); // without udev
console.log(`A look with nothing new takes ${median(looks).toFixed(2)} ms (wanted: 1)`);

const ends: (() => unknown)[] = [];
const { plug } = await startInstruments({ after: (end: () => unknown) => ends.push(end) } as unknown as TestContext, 1);
const plugged = await timed(() => plug('0805-B1', playedBench().play));
console.log(`A bench instrument is known ${(plugged / 1000).toFixed(1)} s after it was plugged in (wanted: 1.5)`);
for (const end of ends) await end();
