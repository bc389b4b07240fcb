import type { ConfigProperties, ConfigProperty, TestConfigSchemaFile } from './schema-file.ts';
import { testSections } from './test-sections.ts';
import { readTitle, titleOfKey } from './titles.ts';

const schemaOf = (properties: ConfigProperties, more: Partial<TestConfigSchemaFile> = {}): TestConfigSchemaFile => ({
  schema: { type: 'object', properties: { configuration: { type: 'object', properties } } },
  ...more,
});

/** Sections as a reader would write them down: title, lines, then tables row by row. */
function written(file: TestConfigSchemaFile, configuration: Record<string, unknown>, data?: unknown) {
  const value = ({ text, units = '' }: { text: string; units?: string }) => text + units;
  return testSections(file, configuration, { data }).map(({ title, fields, tables }) => [
    title,
    ...fields.map((field) => `${field.label}: ${value(field)}`),
    ...tables.flatMap(({ label, heads, rows }) => [
      [label, ...heads.map(value)].join(' | '),
      ...rows.map((row) => [row.label, ...row.values.map(value)].join(' | ')),
    ]),
  ]);
}
const list = (more: ConfigProperty): ConfigProperty => ({
  type: 'array',
  title: 'Setup',
  items: {
    properties: {
      nm: { title: 'Wavelength (nm)' },
      loss: { title: 'Loss (dB)' },
      slope: { title: 'Slope', 'x-tableSection': 'Slopes' },
    },
  },
  ...more,
});
const setup = [
  { nm: 1310, loss: 0.5 },
  { nm: 1550, slope: 2 },
];

it.each<[string, ConfigProperties, Record<string, unknown>, unknown]>([
  [
    'values in groups, in the order of the schema, unknown ones last and named by their key',
    { b: { title: 'B', 'x-section': 'Limits' }, a: { title: 'A (dB)' }, gone: { 'x-exclude': true } },
    { connectorLossdB: 0.5, a: 1, b: true, gone: 1, none: null },
    [
      ['Limits', 'B: Yes'],
      ['General', 'A: 1dB', 'Connector Loss: 0.5dB'],
    ],
  ],
  [
    'a missing value only where the schema has a text for it, and without its unit',
    { a: { title: 'A (dB)', 'x-nullValue': 'none' }, b: { title: 'B' }, c: { type: 'object', 'x-nullValue': '--' } },
    { b: '' },
    [['General', 'A: none', 'B: --']],
  ],
  [
    'numbers rounded, words in place of codes',
    { a: { title: 'A', decimals: 2 }, b: { title: 'B' }, c: { title: 'C', 'x-valueMap': { '1': 'one' } } },
    { a: 1.005, b: 0.1234567, c: 1 },
    [['General', 'A: 1.01', 'B: 0.12346', 'C: one']],
  ],
  [
    'records as sections, what they hold named after it',
    { fiber: { title: 'Fiber', properties: { id: { title: 'ID' } } } },
    { fiber: { ends: { a: 'x' }, id: 'F1', notes: ['one', 'two'] } },
    [['Fiber', 'ID: F1', 'Ends — A: x', 'Notes [1]: one', 'Notes [2]: two']],
  ],
  [
    'the members of a record as sections of their own',
    { settings: { unwrapToSections: true, 'x-excludeUnlisted': true, properties: { mode: { title: 'Mode' } } } },
    { settings: { mode: 'auto', old: 1 } },
    [['General', 'Mode: auto']],
  ],
  [
    'entries side by side, some rows in a table of their own',
    { setup: list({ 'x-columnBy': 'nm' }) },
    { setup },
    [
      ['Setup', 'Wavelength | 1310nm | 1550nm', 'Loss | 0.5dB | --'],
      ['Slopes', 'Wavelength | 1310nm | 1550nm', 'Slope | -- | 2'],
    ],
  ],
  [
    'a single entry as lines',
    { setup: list({ 'x-columnBy': 'nm' }) },
    { setup: [setup[0]] },
    [['Setup', 'Wavelength: 1310nm', 'Loss: 0.5dB']],
  ],
  [
    'a section for each entry',
    { setup: list({ 'x-splitBy': 'nm' }) },
    { setup: [...setup, { loss: 1 }] },
    [
      ['Setup 1310nm', 'Wavelength: 1310nm', 'Loss: 0.5dB'],
      ['Setup 1550nm', 'Wavelength: 1550nm', 'Slope: 2'],
      ['Setup [3]', 'Loss: 1dB'],
    ],
  ],
  [
    'whatever a damaged document holds',
    { fiber: { title: 'Fiber', properties: { id: { title: 'ID' } } }, setup: list({ 'x-columnBy': 'nm' }) },
    JSON.parse('{ "fiber": "F1", "setup": [null, 3], "__proto__": { "constructor": 1 } }'),
    [
      ['General', 'Fiber: F1'],
      ['Setup', 'Wavelength | -- | --', 'Loss | -- | --'],
      ['Slopes', 'Wavelength | -- | --', 'Slope | -- | --'],
      ['__proto__', 'Constructor: 1'],
    ],
  ],
])('shows %s', (_, properties, configuration, shown) =>
  expect(written(schemaOf(properties), configuration)).toEqual(shown),
);

it('puts named sections first, leaves others out, and ends with the comment', () => {
  const file = schemaOf(
    { a: { title: 'A' }, b: { title: 'B', properties: {} }, c: { title: 'C', properties: {} } },
    {
      'x-sectionOrder': ['C', 'Unknown'],
      'x-excludeSections': ['B'],
      'x-referenceSection': { fields: [{ path: 'optical.1.power', title: 'Power (dBm)' }, { title: 'Time' }] },
    },
  );
  const results = { data: { optical: [{}, { power: -20 }] }, comment: 'Dirty' };
  const shown = testSections(file, { a: 1, b: { x: 1 }, c: { x: 1 } }, results);
  expect(shown.map(({ title }) => title)).toEqual(['C', 'General', 'Reference Information', 'Comment']);
  expect(shown[2]!.fields).toMatchObject([
    { text: '-20', units: 'dBm' },
    { text: '--', units: undefined },
  ]);
});

it('lets the user correct the settings that the schema file names, at their paths in the document', () => {
  const properties: ConfigProperties = {
    fiber: { properties: { id: { type: 'string', 'x-nullValue': '--' }, fixed: { 'x-readOnly': true } } },
    fiberLengthM: { type: 'number' },
    site: { 'x-sourcePath': 'tests[0].site', 'x-editableSource': true },
    time: { 'x-sourcePath': 'tests[0].results.testTime' },
  };
  const file = schemaOf(properties, { editPaths: ['fiber', 'site', 'time'] });
  const configuration = { fiber: { fixed: 1, 'a.b': 1, lengths: [7] }, fiberLengthM: 5, site: 'North', time: 'noon' };
  const edits = testSections(file, configuration, {}).flatMap(({ fields }) => fields.flatMap(({ edit }) => edit ?? []));
  expect(edits.map(({ path, stored }) => [path, stored])).toEqual([
    ['tests[0].site', 'North'],
    ['tests[0].configuration.fiber.lengths[0]', 7],
    ['tests[0].configuration.fiber.id', undefined],
  ]);
});

it.each([
  ['Loss (dB) ', 'Loss', 'dB'],
  ['Loss \\(both ends\\)', 'Loss (both ends)', undefined],
  ['Loss (A) (dB)', 'Loss (A)', 'dB'],
  ['Loss (dB) [2]', 'Loss (dB) [2]', undefined],
])('reads the title "%s"', (title, label, units) => expect(readTitle(title)).toEqual({ label, units }));

it.each([
  ['wavelengthNm', 'Wavelength', 'nm'],
  ['slopedBkm', 'Slope', 'dB/km'],
  ['fiberLengthM', 'Fiber Length M', undefined],
])('names the key %s', (key, label, units) => expect(titleOfKey(key)).toEqual({ label, units }));
