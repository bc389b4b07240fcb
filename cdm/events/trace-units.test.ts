import assert from 'node:assert/strict';
import { test } from 'node:test';
import { otdrDocument } from '#test/builders/otdr-document';
import { getDistanceUnitsForResult, resolveTraceIsKm } from './trace-units.ts';

for (const [declared, extent, isKm] of [
  ['meter', 9999.9, true],
  ['km', 10000, false],
  [' KM ', undefined, true],
  ['Meters', undefined, false],
  ['feet', undefined, false],
  [undefined, undefined, false],
] as const)
  test(`declared ${declared}, spanning ${extent}: ${isKm ? 'kilometres' : 'metres'}`, () => {
    const trace = [0, extent].flatMap((x) => (x === undefined ? [] : { x, y: 0 }));
    assert.equal(resolveTraceIsKm(declared, trace), isKm);
  });

test('every test declares the unit of its own results', () => {
  const cdm = otdrDocument({ samples: 4 });
  const [first, second] = cdm.tests.map(({ results }) => results.data.otdrResults!);
  second!.distanceUnits = 'meter';
  assert.equal(getDistanceUnitsForResult(cdm, second!.measuredResults![0]!), 'meter');
  assert.equal(
    getDistanceUnitsForResult(cdm, { ...first!.measuredResults![0]! }),
    undefined,
    'an equal copy is another',
  );
});
