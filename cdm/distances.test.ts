import assert from 'node:assert/strict';
import { test } from 'node:test';
import { convertDistanceToMeters, formatDistance, formatLength, formatLossRate } from './distances.ts';
import { formatNumber } from './numbers.ts';

test('measured values round halves away from zero', () => {
  const cases = [
    [2.345, undefined, '2.35'],
    [1.005, undefined, '1.01'],
    [-10.235, undefined, '-10.24'],
    [-0.001, undefined, '0.00'],
    [-0.005, undefined, '-0.01'],
    [2.5, 0, '3'],
    [1e-7, 7, '0.0000001'],
    ['0.714', 2, '0.71'],
    ['abc', 2, '--'],
    [null, 2, '--'],
  ] as const;
  for (const [value, decimals, text] of cases) assert.equal(formatNumber(value, decimals, '--'), text);
});

test('distances are shown in any stored unit word', () => {
  const cases = [
    [undefined, 'km', '--'],
    ['abc', 'km', '--'],
    [0.000125, 'm', '0.13'],
    [1.0005, 'km', '1.000'],
    [1, 'feet', '3280.8'],
    ['2.5', 'Meters', '2500.00'],
  ] as const;
  for (const [km, unit, text] of cases) assert.equal(formatDistance(km, unit), text);
  assert.equal(convertDistanceToMeters(1, 'feet'), 0.3047999902464003);
  assert.deepEqual(
    ['km', 'm', 'ft'].map((unit) => formatLossRate(0.35, unit)),
    ['0.35', '0.0003', '0.000107'],
  );
  assert.deepEqual(
    [formatLength(1234.5, 'km'), formatLength(1234.5, 'm'), formatLength(1000, 'ft')],
    ['1.235 km', '1234.50 m', '3280.8 ft'],
  );
});
