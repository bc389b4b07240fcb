// How soon a form of 1,500 values stands on screen, and how long one edit takes.
import { openBenchPage } from './bench-page.ts';
import { copyRowsMs, median, printer } from './busy-program/timings.ts';

const VALUES = 1500;
const { page, close } = await openBenchPage('form-page');

const names = Array.from({ length: VALUES / 15 }, (_, place) => `port${place}`);
const kinds = [{ type: 'string', minLength: 2 }, { type: 'number', minimum: 0 }, { type: 'boolean' }];
const port = Object.fromEntries(Array.from({ length: 15 }, (_, place) => [`setting${place}`, kinds[place % 3]]));
const schema = {
  type: 'object',
  properties: Object.fromEntries(names.map((name) => [name, { $ref: '#/$defs/port' }])),
  $defs: { port: { type: 'object', properties: port } },
};
const values = Object.fromEntries(Object.keys(port).map((key, place) => [key, ['Kirkbrae', 12.4, true][place % 3]]));
const value = Object.fromEntries(names.map((name) => [name, values]));

const opened: number[] = [];
for (let run = 0; run < 7; run++)
  opened.push(await page.evaluate<number>(`show(${JSON.stringify(schema)}, ${JSON.stringify(value)})`));
const edited: number[] = [];
for (let run = 0; run < 15; run++) edited.push(await page.evaluate<number>(`edit('Mill Lane ${run}')`));

const print = printer('30,000 rows copied through JSON in the page', await copyRowsMs(page));
print(`A form of ${VALUES.toLocaleString('en')} values is open`, median(opened), 500);
print('… the first time', opened[0]!, 500);
print('One edit, checked and handed out', median(edited), 50);
await close();
