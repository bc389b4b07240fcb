import { estimateDataSize, formatBytes } from './data-size.ts';
import { deduplicate } from './deduplicate.ts';
import { cacheTracker, getCacheIndicator, getCacheStatsMessage, isFromCache } from './project-cache-status.ts';

beforeEach(() => localStorage.clear());

it('drops rows that come twice or have no key', () => {
  const rows = [{ id: 1, n: 1 }, { id: 2 }, { id: 1 }, {}, { id: 3 }, { id: 2 }];
  expect(deduplicate(rows)).toEqual([{ id: 1, n: 1 }, { id: 2 }, { id: 3 }]);
  localStorage.setItem('useOptimizedDedup', 'off');
  expect(deduplicate(rows)).toEqual([{ id: 1, n: 1 }, { id: 2 }, { id: 1 }, {}, { id: 3 }]);
});

it('tells how the last load went', () => {
  const load = (count: number, time: number) => cacheTracker.recordLoad(count, time, isFromCache(time, count));
  const cases = [
    [150, 80, '💾', 'Cached: 150 results (80ms)', 'Loaded from cache in 80ms'],
    [50, 10, '⚡', 'Loaded: 50 results (10ms)', 'Loaded 50 results in 10ms'],
    [50, 1999.6, '🔄', 'Loaded: 50 results (2000ms)', 'Loaded 50 results in 2000ms'],
    [50, 2000, '⏳', 'Loaded: 50 results (2000ms)', 'Loaded 50 results in 2000ms'],
  ] as const;
  for (const [count, time, ...texts] of cases) {
    load(count, time);
    expect([getCacheIndicator(), getCacheStatsMessage(), cacheTracker.getCacheMessage()]).toEqual(texts);
  }
  localStorage.setItem('useProjectCache', 'false');
  load(150, 80);
  expect([getCacheIndicator(), getCacheStatsMessage(), cacheTracker.wasFastLoad()]).toEqual([
    '',
    'Cache disabled',
    true,
  ]);
});

it('writes sizes for people', () => {
  expect([0, 1023, 1536, 1_048_576, 1_234_567].map(formatBytes)).toEqual([
    '0 B',
    '1023 B',
    '1.5 KB',
    '1 MB',
    '1.18 MB',
  ]);
  expect(estimateDataSize({ a: 1 })).toBe(14);
});
