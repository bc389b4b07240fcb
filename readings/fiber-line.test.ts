import assert from 'node:assert/strict';
import { test } from 'node:test';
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
