import assert from 'node:assert/strict';
import { test } from 'node:test';
import { combinedDocument } from '#test/builders/combined-document';
import { otdrDocument } from '#test/builders/otdr-document';
import { fiberLine } from './fiber-line.ts';

for (const [direction, arrow] of [
  ['A->B', '→'],
  ['A>B', '→'],
  ['B<-A', '→'],
  ['B->A', '←'],
  ['BiDi', '↔'],
] as const)
  test(`draws the direction ${direction} as ${arrow}`, () => {
    const document = otdrDocument();
    document.tests[0].results.data.otdrResults!.measuredResults![0]!.direction = direction;
    assert.equal(fiberLine(document).arrow, arrow);
  });

test('takes the fibre of a combined result from its loss test, else from its traces', () => {
  const document = combinedDocument();
  const whole = {
    endA: 'Kirkbrae | EG-0412',
    endB: 'Millbank | EG-0412',
    direction: 'A->B',
    arrow: '→',
    lengthKm: 12.4,
  };
  assert.deepEqual(fiberLine(document), whole);
  const { bidirIlOrl, OTDR } = document.tests[0].results.data.ravlSeqTests!;
  bidirIlOrl!.results!.data!.fiberLengthM = 0;
  assert.deepEqual(fiberLine(document), whole);
  delete document.tests[0].results.data.ravlSeqTests!.bidirIlOrl;
  assert.deepEqual(fiberLine(document), whole);
  OTDR!.results!.data!.otdrResults!.measuredResults![0]!.fiberLengthM = 0;
  assert.equal(fiberLine(document).lengthKm, undefined);
  delete document.tests[0].results.data.ravlSeqTests!.OTDR;
  assert.deepEqual(fiberLine(document), {
    ...whole,
    endA: '-- | --',
    endB: '-- | --',
    direction: '',
    lengthKm: undefined,
  });
});
