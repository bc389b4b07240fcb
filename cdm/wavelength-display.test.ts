import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { CDM } from './document.ts';
import { applyWavelengthDisplaySettingsToCdm, computeWavelengthDisplayData } from './wavelength-display.ts';

const rowsFrom = (firstNm: number, lastNm: number, stepNm: number) =>
  Array.from({ length: (lastNm - firstNm) / stepNm + 1 }, (_, index) => ({ wavelengthNm: firstNm + index * stepNm }));

test('a table steps through the rows of the band', () => {
  const both = { showRangeControl: true, showIncrementControl: true };
  const cases = [
    [rowsFrom(1500, 1502, 0.5), 'full', 1, [1500, 1501, 1502]],
    [rowsFrom(1500, 1504, 2), 'full', 1, [1500, 1502, 1504]],
    [rowsFrom(1500, 1510, 1), 'full', 5, [1500, 1505, 1510]],
    [rowsFrom(1529, 1566, 1), 'cBand', 35, [1530, 1565]],
    [rowsFrom(1500, 1501, 1), 'full', 1e-14, [1500, 1501]],
    [rowsFrom(1500, 1501, 1), 'cBand', 1, []],
    [[{ wavelengthNm: 1500 }, {}], 'unknown', 1, [1500]],
  ] as const;
  for (const [rows, wavelengthRangeKey, wavelengthIncrementNm, expected] of cases) {
    const { tableRows } = computeWavelengthDisplayData(rows, { wavelengthRangeKey, wavelengthIncrementNm }, both);
    assert.deepEqual(
      tableRows.map((row) => 'wavelengthNm' in row && row.wavelengthNm),
      expected,
    );
  }
});

test('a report shows the wavelengths that the views show, unless the instrument was set to others', () => {
  const cdm = (type: string, configuration: object) =>
    ({
      tests: [{ type, configuration, results: { data: { measuredResults: rowsFrom(1250, 1650, 1) } } }],
    }) as unknown as CDM;
  const project = { wavelengthRangeKey: 'cBand', wavelengthIncrementNm: 5 };
  const outcome = (type: string, configuration: object) => {
    const copy = cdm(type, configuration);
    applyWavelengthDisplaySettingsToCdm(copy, project);
    const { measuredResults, displayMeasuredResults, wavelengthDisplaySummary } = copy.tests[0].results.data as {
      measuredResults: unknown[];
      displayMeasuredResults?: unknown[];
      wavelengthDisplaySummary?: object;
    };
    return [measuredResults.length, displayMeasuredResults?.length, wavelengthDisplaySummary];
  };
  assert.deepEqual(outcome('cd', { displayWavelengthBand: 'Full' }), [36, 8, { rangeLabel: 'C Band', incrementNm: 5 }]);
  assert.deepEqual(outcome('ap', { displayWavelengthBand: 'C', wavelengthIncrNm: 2 }), [381, 381, {}]);
  assert.deepEqual(outcome('pmd', {}), [401, undefined, undefined]);
});
