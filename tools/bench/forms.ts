// How soon the settings of a job's test are on the screen, when there are 1,500 of them.
import { openBenchPage } from './bench-page.ts';
import { copyRowsMs } from './busy-program/timings.ts';
import { median, yardstick } from './figures.ts';

const VALUES = 1500;
const { page, close } = await openBenchPage('form-page');

const names = Array.from({ length: VALUES / 15 }, (_, index) => `port${index}`);
const kinds = [{ type: 'string', minLength: 2 }, { type: 'number', minimum: 0 }, { type: 'boolean' }];
const port = Object.fromEntries(Array.from({ length: 15 }, (_, index) => [`setting${index}`, kinds[index % 3]]));
const properties = Object.fromEntries(names.map((name) => [name, { type: 'object', properties: port }]));
const file = { schema: { type: 'object', properties: { configuration: { type: 'object', properties } } } };
const values = Object.fromEntries(Object.keys(port).map((key, index) => [key, ['Kirkbrae', 12.4, true][index % 3]]));
const configuration = Object.fromEntries(names.map((name) => [name, values]));

const times: number[] = [];
for (let run = 0; run < 7; run++)
  times.push(await page.evaluate<number>(`show(${JSON.stringify(file)}, ${JSON.stringify(configuration)})`));

const compare = yardstick('30,000 rows copied through JSON in the page', await copyRowsMs(page));
compare(`A form of ${VALUES.toLocaleString('en')} values is open`, median(times), 500);
compare('… the first time', times[0]!, 500);
await close();
