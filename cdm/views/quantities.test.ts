import assert from 'node:assert/strict';
import { test } from 'node:test';
import { parsePulseToNs, parseRangeToKm, parseResolutionToM } from './quantities.ts';

const cases = [
  [parsePulseToNs, ['100ns', 100], ['10 US', 10000], ['1µs', 1000], ['0.5ms', 500000], ['40', 40], [30, 30]],
  [parsePulseToNs, ['0ns', 100], [0, 100], [-5, 100], ['abc', 100], [undefined, 100], [null, 100], [' 10us', 10]],
  [parseRangeToKm, ['2.5km', 2.5], ['500 m', 0.5], ['40', 40], ['10 mi', 10], [40, 40], [undefined, 0]],
  [parseResolutionToM, ['8cm', 0.08], ['0.5 M', 0.5], ['4 mm', 4], [0.25, 0.25], [undefined, 0]],
] as const;

for (const [parse, ...values] of cases)
  for (const [value, expected] of values)
    test(`${parse.name} of ${JSON.stringify(value)}`, () => assert.equal(parse(value), expected));
