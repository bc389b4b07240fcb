import assert from 'node:assert/strict';
import { test } from 'node:test';
import { inParallel } from './in-parallel.ts';

test('starts no further work after a failure, and waits for the running work', async () => {
  const begun: number[] = [];
  const ended: number[] = [];
  const work = async (item: number) => {
    begun.push(item);
    if (item === 1) throw new Error('the disk is full');
    await new Promise((resolve) => setTimeout(resolve, 5));
    ended.push(item);
  };
  await assert.rejects(inParallel([0, 1, 2, 3, 4], 2, work), /the disk is full/);
  assert.deepEqual([begun, ended], [[0, 1], [0]]);
});
