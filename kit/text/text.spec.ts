import { stringCompare, stringEndsWith, stringEquals, stringIndexOf, stringStartsWith } from './compare.ts';
import { camelToSentenceCase, camelToTitleCase } from './key-titles.ts';
import { countLabelSequence, generateLabelSequence } from './label-sequence.ts';

it('expands a range given by its first and last label', () => {
  const cases: [string, string, string[]][] = [
    ['109', '110', ['109', '110']],
    ['A1', 'B2', ['A1', 'A2', 'B1', 'B2']],
    ['AA', 'BA', ['AA', 'BA']],
    ['a1', 'c1', ['a1', 'b1', 'c1']],
    ['x-1', 'x-1', ['x-1']],
    ['B', 'A', []],
    ['10', '09', []],
    ['a', 'B', []],
    ['a', '1', []],
    ['1', '10', []],
    ['', '', []],
  ];
  for (const [first, last, labels] of cases) {
    expect(generateLabelSequence(first, last)).toEqual(labels);
    expect(countLabelSequence(first, last)).toBe(labels.length);
  }
  const counts = [
    ['AA001', 'AA100', 100],
    ['100', '199', 100],
    ['105', '205', 101],
    ['A10B', 'A20B', 11],
  ] as const;
  for (const [first, last, count] of counts) expect(generateLabelSequence(first, last).length).toBe(count);
  expect(countLabelSequence('0'.repeat(20), '9'.repeat(20))).toBeGreaterThan(10_000);
});

it('compares texts whatever their case and accents', () => {
  expect([stringEquals('á', 'A', true), stringEquals('á', 'A'), stringEquals('a', undefined, true)]).toEqual([
    true,
    false,
    false,
  ]);
  expect([stringIndexOf('Faser Köln', 'KOLN', true), stringIndexOf('Faser', 'KOLN', true)]).toEqual([6, -1]);
  expect([stringStartsWith('École', 'eco', true), stringEndsWith('École', '', true)]).toEqual([true, true]);
  expect(stringEndsWith('x', 'xx', true)).toBe(false);
  expect(stringCompare('b', 'A')).toBe(1);
});

it('makes titles of keys', () => {
  expect([camelToSentenceCase('someKeyName'), camelToTitleCase('someKeyName'), camelToTitleCase(undefined)]).toEqual([
    'Some key name',
    'Some Key Name',
    '',
  ]);
});
