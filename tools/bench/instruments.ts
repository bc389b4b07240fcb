// What a look for instruments costs while nothing new is plugged in, and how soon one that was is known.
import type { TestContext } from 'node:test';
import { playedBench } from '#test/instruments/played-bench';
import { startInstruments } from '#test/instruments/start-instruments';
import { computerUsb } from '../../main/instruments/usb.ts';
import { inMs, inSeconds, median, print, timed, wanted } from './figures.ts';

const usb = computerUsb('0000');
const searches: number[] = [];
for (let search = 0; search < 100; search++) searches.push(await timed(() => usb.ports().catch(() => {}))); // without udev
print('A search with nothing new', inMs(median(searches)), wanted('1 ms'));

const ends: (() => unknown)[] = [];
const { plug } = await startInstruments({ after: (end: () => unknown) => ends.push(end) } as unknown as TestContext, 1);
const plugged = await timed(() => plug('0805-B1', playedBench().play));
print('A bench instrument that was plugged in is known', inSeconds(plugged), wanted('1.5 s'));
for (const end of ends) await end();
