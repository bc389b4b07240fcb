// How long a search for instruments takes when nothing new is plugged in, and how soon a new instrument is found.
import type { TestContext } from 'node:test';
import { simulatedBench } from '#test/instruments/simulated-bench';
import { startInstruments } from '#test/instruments/start-instruments';
import { computerUsb } from '../../main/instruments/usb.ts';
import { inMs, inSeconds, median, print, timed, wanted } from './figures.ts';

const usb = computerUsb('0000');
const searches: number[] = [];
// On a computer without udev the search fails, which is no reason to stop.
for (let search = 0; search < 100; search++) searches.push(await timed(() => usb.ports().catch(() => {})));
print('A search with nothing new', inMs(median(searches)), wanted('1 ms'));

const ends: (() => unknown)[] = [];
const { plug } = await startInstruments({ after: (end: () => unknown) => ends.push(end) } as unknown as TestContext, 1);
const plugged = await timed(() => plug('0805-B1', simulatedBench().instrument));
print('A bench instrument that was plugged in is known', inSeconds(plugged), wanted('1.5 s'));
for (const end of ends) await end();
