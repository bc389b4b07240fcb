import type { ResultsGridRow } from '#cdm';
import { buildWeightMap, similarity, tokenize } from './name-similarity.ts';
import { chosenPairs, completeEntry, computePairScore, runMatch, toEntry } from './pair-traces.ts';

const entry = (id: string, filename: string, direction = '', values = {}) =>
  toEntry({ id, filename, direction, wavelength: '1550', pulse: 1000, ...values } as unknown as ResultsGridRow);
const shown = (matches: ReturnType<typeof runMatch>) =>
  matches.map(({ fileA, fileB, score }) => `${fileA.rowId}${fileB ? `+${fileB.rowId} ${score}%` : ''}`);

it.each([
  ['p q r', 'p-q_s.sor', 5 / 7],
  ['p q r', 'r q p', 1 / 2],
  ['p q', 'P', 2 / 3],
  ['.sor', '--', 1],
  ['.sor', 'p', 0],
])('names %s and %s', (one, other, expected) => {
  const [a, b] = [one, other].map((name) => buildWeightMap(tokenize(name)));
  expect(similarity(a!, b!)).toBeCloseTo(expected);
});

it('finds the directions of twelve fibres by their names', () => {
  const ends = [...Array(12).keys()].flatMap((fiber) => [
    entry(`a${fiber}`, `Span5_F${fiber}_A-B_1550.sor`, 'A>B'),
    entry(`b${fiber}`, `Span5_F${fiber}_B-A_1550.sor`, 'B->A'),
  ]);
  const matches = runMatch([...ends.slice(7), ...ends.slice(0, 7)]);
  expect(matches).toHaveLength(12);
  for (const { fileA, fileB } of matches)
    expect([fileA.rowId[0], fileB?.rowId]).toEqual(['a', `b${fileA.rowId.slice(1)}`]);
});

it.each([
  ['other wavelengths', {}, { wavelength: '1310' }],
  ['other pulses', {}, { pulse: 500 }],
  ['an unknown pulse', { pulse: undefined }, { pulse: undefined }],
  ['one direction', { direction: 'A>B' }, { direction: 'A->B' }],
])('%s are no pair', (_, one, other) =>
  expect(shown(runMatch([entry('1', 'x', '', one), entry('2', 'x', '', other)]))).toEqual(['1', '2']),
);

it("lists a pair with a score of 0, but doesn't select it", () => {
  const matches = runMatch([entry('1', 'p'), entry('2', 'q')]);
  expect([shown(matches), chosenPairs(matches)]).toEqual([['1+2 0%'], []]);
});

it('pairs by length once the lengths are known', () => {
  const traces = [entry('1', 'x1'), entry('2', 'x1'), entry('3', 'x2')];
  const solid = entry('4', 'x1');
  const lengths = new Map([
    ['1', 1000],
    ['2', 1500],
    ['3', 1001],
    ['4', 0],
  ]);
  expect(shown(runMatch([...traces, solid], lengths))).toEqual(['1+3 60%', '2', '4']);
  const ends = [entry('1', 'x', 'A>B'), entry('2', 'x', 'B>A')] as const;
  expect(
    computePairScore(
      ...ends,
      new Map([
        ['1', 1000],
        ['2', 1100],
      ]),
    ),
  ).toBeCloseTo(0.714, 3);
});

it('compares resolutions, and reads from the stored result what its row lacks', () => {
  const bare = (id: string) => entry(id, 'x', '', { wavelength: undefined, pulse: undefined });
  const read = (id: string, resolutionM: number) =>
    completeEntry(bare(id), { lengthM: 1000, wavelengthNm: 1550, pulseNs: 100, resolutionM });
  expect(shown(runMatch([read('1', 0.5), read('2', 0.5)]))).toEqual(['1+2 75%']);
  expect(shown(runMatch([read('1', 0.5), read('2', 0.25)]))).toEqual(['1', '2']);
});

it('keeps what the user has unticked, unless that was everything', () => {
  const matches = runMatch([entry('1', 'p'), entry('2', 'p'), entry('3', 'q'), entry('4', 'q')]);
  expect(chosenPairs(matches, new Set(['3']))).toEqual(['3']);
  expect(chosenPairs(matches, new Set())).toEqual(['1', '3']);
});
