import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { PowerMeterConfiguration } from '#cdm';
import { powerMeterDocument } from '#test/builders/loss-and-power-documents';
import { powerView } from './loss-and-power-views.ts';

const [stored] = powerMeterDocument().tests;
const view = (configuration: PowerMeterConfiguration | undefined, levelUnits?: string) => {
  const measuredResults = [{ wavelengthNm: '1310' }, { wavelengthNm: 1490 }, {}];
  return powerView({ ...stored, configuration, results: { ...stored.results, data: { measuredResults } } }, levelUnits);
};

for (const [powerUnit, levelUnits, shown] of [
  ['db', 'Watts', 'Relative Power (dB)'],
  ['dB', 'Watts', 'Absolute Power (pW)'],
  [undefined, 'watts', 'Absolute Power (dBm)'],
] as const)
  test(`a power in "${powerUnit}" in a project in "${levelUnits}" is a ${shown}`, () => {
    const headers = view({ powerUnit }, levelUnits).columns.map(({ header }) => header);
    assert.deepEqual(headers, [
      'Wavelength (nm)',
      'Absolute Test Status',
      shown,
      'Lower Limit (dBm)',
      'Upper Limit (dBm)',
      'Modulation',
    ]);
  });

test('each wavelength has its own limits, or those of the only entry', () => {
  const limits = (...setup: object[]) => view({ setup }).rows.map((row) => [row.lowerLimitDbm, row.upperLimitDbm]);
  const none = [undefined, undefined];
  const low = { lowerThresholddBm: -25 };
  assert.deepEqual(limits({ wavelengthNm: 1550, ...low }), Array(3).fill([-25, undefined]));
  assert.deepEqual(limits({ wavelengthNm: 1310, ...low }, { wavelengthNm: 1550 }), [[-25, undefined], none, none]);
  assert.deepEqual(limits({ wavelengthNm: 1310, lowerThresholddBm: '-25' }), Array(3).fill(none));
  assert.deepEqual(limits(), Array(3).fill(none));
});
