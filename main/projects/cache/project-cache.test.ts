import assert from 'node:assert/strict';
import { test, type TestContext } from 'node:test';
import type { ResultsGridRow } from '#cdm';
import { ProjectCache } from './project-cache.ts';

const rows = (...ids: string[]) => ids.map((id) => ({ id, rev: '1' }) as ResultsGridRow);

function clock(t: TestContext) {
  t.mock.timers.enable({ apis: ['Date'], now: 1_000_000 });
  return t.mock.timers;
}

test('an entry expires five minutes after it was stored, however often it is read', (t) => {
  const time = clock(t);
  const cache = new ProjectCache({ info: () => undefined });
  cache.set('p', rows('a'));
  time.setTime(1_000_000 + 300_000);
  assert.equal(cache.get('p')?.length, 1);
  time.setTime(1_000_000 + 300_001);
  assert.equal(cache.get('p'), null);
  assert.deepEqual(cache.getStats(), { projectCount: 0, totalSize: 0, totalResults: 0, projects: [] });
});

test('the twenty-first node drops the least recently used one', (t) => {
  clock(t);
  const cache = new ProjectCache({ info: () => undefined });
  for (let index = 0; index < 20; index++) cache.set(`n${index}`, rows('a'));
  cache.get('n0');
  cache.set('n5', rows('a', 'b'));
  cache.set('new', rows('a'));
  assert.equal(cache.get('n1'), null);
  assert.ok(cache.get('n0'));
  assert.equal(cache.getStats().projectCount, 20);
  assert.deepEqual([0, 76_800, 1_536_000, 2_304_000_000].map(cache.formatBytes), [
    '0 B',
    '75 KB',
    '1.46 MB',
    '2.15 GB',
  ]);
});

test('a list from the cache is the reader’s own, its rows are shared', (t) => {
  clock(t);
  const cache = new ProjectCache({ info: () => undefined });
  cache.set('p', rows('a'));
  const read = cache.get('p');
  if (read?.[0]) read[0].Test = 'changed';
  read?.pop();
  assert.equal(cache.get('p')?.[0]?.Test, 'changed');
});

test('rows are not cached when reading them fails, or when something changes meanwhile', async (t) => {
  clock(t);
  const cache = new ProjectCache({ info: () => undefined });
  await assert.rejects(cache.withCache('p', () => Promise.reject(new Error('disk'))));
  for (const change of [() => cache.invalidate('p'), () => cache.clear()]) {
    await cache.withCache('p', async () => {
      change();
      return rows('old');
    });
    assert.equal(cache.get('p'), null);
  }
  await cache.withCache('p', async () => {
    cache.invalidate('elsewhere');
    return rows('a');
  });
  assert.equal(cache.get('p')?.[0]?.id, 'a');
});
