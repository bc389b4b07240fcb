import { isSwitchedOn } from './feature-switches.ts';

/** The first item of each key; items without one are dropped. */
export function deduplicateOptimized<Item extends object>(items: readonly Item[], idField = 'id'): Item[] {
  const seen = new Set<unknown>();
  return items.filter((item) => {
    const key = (item as Record<string, unknown>)[idField];
    if (key === undefined || key === null || seen.has(key)) return false;
    seen.add(key);
    return true;
  });
}

/** One item of each content. Slow: it writes every item out. */
export const deduplicateLegacy = <Item extends object>(items: readonly Item[]): Item[] => [
  ...new Map(items.map((item) => [JSON.stringify(item), item])).values(),
];

export const deduplicate = <Item extends object>(
  items: readonly Item[],
  idField = 'id',
  useOptimized = isSwitchedOn('useOptimizedDedup'),
): Item[] => (useOptimized ? deduplicateOptimized(items, idField) : deduplicateLegacy(items));

/** For the console, to check the quick way: both must find as many items. */
export function compareDeduplicationPerformance<Item extends object>(items: readonly Item[], idField = 'id') {
  if (deduplicateOptimized(items, idField).length === deduplicateLegacy(items).length)
    console.log('✅ Results verified: Both methods return same count');
  else console.warn('⚠️ WARNING: Result counts differ! Possible data inconsistency.');
}
