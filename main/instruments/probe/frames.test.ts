import assert from 'node:assert/strict';
import { test } from 'node:test';
import { frame } from '#test/instruments/simulated-probe';
import { readFrames } from './frames.ts';

test('frames are put together wherever their pieces end', () => {
  const texts = ['short', 'x'.repeat(125), 'y'.repeat(126), 'é'.repeat(40_000)];
  const bytes = Buffer.concat(texts.map(frame));
  for (const size of [1, 2, 3, 7, 4096, bytes.length]) {
    const read: string[] = [];
    const receive = readFrames((json = '') => read.push(JSON.parse(json)), String);
    let unfinished = false;
    for (let start = 0; start < bytes.length; start += size) unfinished = receive(bytes.subarray(start, start + size));
    assert.deepEqual([read, unfinished], [texts, false], `pieces of ${size}`);
  }
});

test('unknown data and frames that are too large are dropped, and the next frame is read', () => {
  const read: (string | undefined)[] = [];
  const types: number[] = [];
  const receive = readFrames(
    (json) => read.push(json),
    (type) => types.push(type),
  );
  assert.equal(receive(Buffer.from('{"transactionId":"1"}\n')), false); // an echo, which probes send while they start
  assert.equal(receive(Buffer.from([...Buffer.from('J'), 0x84, 0x7f, 0, 0, 0, 1, 2, 3])), false);
  receive(frame(7));
  assert.deepEqual([read, types], [[undefined, '7'], ['{'.charCodeAt(0)]]);
});
