// How long it takes to convert an instrument file to a stored document, and to open that, compared with `JSON.parse` of
// the opened document.
import { makeCompact1_8Replacer, rehydrateCdmFor1_8, type CDM } from '#cdm';
import { sorFile } from '#test/builders/sor-file';
import { parseSorMsor } from '#tracelet';
import { medianMs, print, wanted, yardstick } from './figures.ts';

const store = (cdm: CDM) => JSON.stringify(cdm, makeCompact1_8Replacer(cdm));
const read = (bytes: Uint8Array) => store(parseSorMsor(bytes, 'x.sor').cdm!);
const open = (stored: string): CDM => rehydrateCdmFor1_8(JSON.parse(stored) as CDM);

const long = sorFile({ samples: 128_000 });
const stored = read(long);
const finished = JSON.stringify(open(stored));
const parseMs = medianMs(() => JSON.parse(finished));
const compare = yardstick(`JSON.parse of the document, ${(finished.length / 1e6).toFixed(1)} MB`, parseMs);
const readMs = medianMs(() => read(long));
compare('128,000 samples: file to stored document', readMs);
const openMs = medianMs(() => open(stored));
compare('128,000 samples: stored document opened', openMs);

const ordinary = Array.from({ length: 200 }, (_, seed) => sorFile({ samples: 16_000, seed }));
const perSecond = (200 * 1000) / medianMs(() => ordinary.forEach(read), 5);
print('Ordinary records of 16,000 samples', `${Math.round(perSecond)} a second`, 'on one core', wanted('1,000'));
