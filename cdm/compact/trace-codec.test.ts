import assert from 'node:assert/strict';
import { test } from 'node:test';
import { deflateSync, gzipSync } from 'node:zlib';
import { decodeTraceSamples, expandRawResultToTrace } from './trace-codec.ts';

const bytes = new Uint8Array(new Int16Array([-32768, 0, 32767]).buffer);
const zlib = deflateSync(bytes).toString('base64');
const rawResult = { traceYValuesdB: zlib, traceScaledB: 0.001, timeSpacingUnitS: 1e-8 };

test('turns codes and times into levels and distances', () => {
  const trace = expandRawResultToTrace({ ...rawResult, traceOffsetdB: -1 }, 1.5);
  assert.deepEqual(
    trace.map(({ y }) => y),
    [-32768 * 0.001 - 1, -1, 32767 * 0.001 - 1],
  );
  assert.deepEqual(
    trace.map(({ x }) => x.toPrecision(4)),
    ['0.000', '0.0009993', '0.001999'],
  );
  const later = expandRawResultToTrace({ ...rawResult, timeSpacingOffsetS: 1e-5 }, 1.5, 2);
  assert.equal(later[0]?.x.toPrecision(6), '2.99931');
});

test('reads gzip, line breaks and an odd last byte', () => {
  const codes = Array.from(decodeTraceSamples(zlib));
  assert.deepEqual(Array.from(decodeTraceSamples(gzipSync(bytes).toString('base64'))), codes);
  assert.deepEqual(Array.from(decodeTraceSamples(`${zlib.slice(0, 6)}\r\n ${zlib.slice(6)}`)), codes);
  const odd = deflateSync(new Uint8Array([...bytes, 1])).toString('base64');
  assert.deepEqual(Array.from(decodeTraceSamples(odd)), codes);
});

test('a small text never unpacks to more than the longest trace', () => {
  const packed = (samples: number) => deflateSync(new Uint8Array(2 * samples)).toString('base64');
  assert.equal(decodeTraceSamples(packed(2 ** 23)).length, 2 ** 23);
  assert.throws(() => decodeTraceSamples(packed(2 ** 23 + 1)), /longer than any instrument/);
});

test('without samples or index there is no trace; damaged samples are an error', () => {
  assert.deepEqual(expandRawResultToTrace({ ...rawResult, traceYValuesdB: null }, 1.5), []);
  assert.deepEqual(expandRawResultToTrace(rawResult, 0), []);
  assert.throws(() => decodeTraceSamples('@@@@'));
  assert.throws(() => decodeTraceSamples(btoa('neither of both')));
  assert.throws(() => decodeTraceSamples(deflateSync(new Uint8Array(5000)).subarray(0, 12).toString('base64')));
});
