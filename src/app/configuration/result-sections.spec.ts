import { readFileSync } from 'node:fs';
import { rehydrateCdmFor1_8, type CDM } from '#cdm';
import { documents } from '#test/builders/documents';
import { lossProfileDocument } from '#test/builders/loss-profile-document';
import { olderOtdrDocument } from '#test/builders/older-otdr-document';
import { otdrDocument } from '#test/builders/otdr-document';
import { cdmNormalizeClient } from '#tracelet';
import { resultSections, schemaName } from './result-sections.ts';
import { readTitle } from './sections/titles.ts';

/** What the tab shows of a document, and every title that its schema file has. */
function shownOf(document: CDM) {
  const contents = readFileSync(`assets/test-config-schemas/${schemaName(document)}.json`, 'utf8');
  const titles = new Set<string>(['General']);
  const file = JSON.parse(contents, (key, value) => {
    if (/title|x-section/.test(key) && typeof value === 'string') titles.add(readTitle(value).label);
    return value;
  });
  return { titles, sections: resultSections(document, file) };
}
const older = () => {
  const document = olderOtdrDocument('1.5.0', { samples: 10 });
  cdmNormalizeClient(document);
  return document;
};

it.each<[string, () => CDM]>([
  ...Object.entries(documents).filter(([type]) => type !== 'opticalpowermpo'), // stores no settings
  ['loss profile', () => lossProfileDocument({ samples: 10 })],
  ['OTDR of an earlier program', older],
])('names every setting of %s', (_, document) => {
  const { sections, titles } = shownOf(document());
  const labels = sections.flatMap(({ title, fields, tables }) => [
    title,
    ...fields.flatMap(({ label }) => label.split(' — ')),
    ...tables.flatMap(({ rows }) => rows.map(({ label }) => label)),
  ]);
  expect(labels.length).toBeGreaterThan(3);
  expect(labels.filter((label) => !titles.has(label) && label !== 'Reference Information')).toEqual([]);
});

it('shows the wavelengths of a result side by side, except those of damaged tests', () => {
  const document = rehydrateCdmFor1_8(otdrDocument({ wavelengthsNm: [1310, 1550, 1550, 1625], samples: 10 }));
  const wavelengths = () => {
    const acquisition = shownOf(document).sections.find(({ title }) => title === 'Acquisition');
    return acquisition?.tables[0]?.heads.map(({ text }) => text);
  };
  expect(wavelengths()).toEqual(['1310', '1550', '1625']);
  document.tests[0].configuration = 'damaged' as never;
  expect(wavelengths()).toEqual(['1550', '1625']);
});
