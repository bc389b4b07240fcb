import type { CDM, ResultsGridRow } from '#cdm';
import { labelPairs } from './label-pairs.ts';

const result = (id: string, label: string | undefined, { TestId = 'tier1mpo', tests = 1 } = {}) => ({
  row: { id, TestId, Test: 'Tier 1 MPO', Timestamp: '' } as ResultsGridRow,
  document: { tests: Array(tests).fill({ testLocations: [{ label }] }) } as unknown as CDM,
});

it.each([
  ['an A and a B of one label', [result('1', 'Row@a'), result('2', 'Row@B')], { pairs: [['1', '2']] }],
  ['labels that differ in case', [result('1', 'Row@A'), result('2', 'row@B')], { noMatch: 2 }],
  ['two results at one end', [result('1', 'R@A'), result('2', 'R@A'), result('3', 'R@B')], { multMatch: 1 }],
  ['another test type', [result('1', 'R@A', { TestId: 'tier1' }), result('2', 'R@B')], { invalid: 1, noMatch: 1 }],
  ['two tests in one document', [result('1', 'R@A', { tests: 2 })], { invalid: 1 }],
  [
    'no ending, no label, no document',
    [result('1', 'R'), result('2', undefined), { row: result('3', '').row }],
    { invalid: 3 },
  ],
])('pairs %s', (_, results, expected) =>
  expect(labelPairs(results)).toEqual({ pairs: [], invalid: 0, noMatch: 0, multMatch: 0, ...expected }),
);
