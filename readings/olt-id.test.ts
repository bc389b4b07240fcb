import assert from 'node:assert/strict';
import { test } from 'node:test';
import { formatOltId, oltIdLabel } from './olt-id.ts';

for (const [format, text, label] of [
  ['Decimal', '10 0 255', 'OLT-ID (dec)'],
  ['DEC', '10 0 255', 'OLT-ID (dec)'],
  ['hex', '0A 00 FF', 'OLT-ID (hex)'],
  [undefined, '0A 00 FF', 'OLT-ID (hex)'],
] as const)
  test(`writes an OLT-ID in the format ${format}`, () => {
    assert.equal(formatOltId([10, 0, 255], format), text);
    assert.equal(oltIdLabel(format), label);
    assert.equal(formatOltId(undefined, format), '');
  });
