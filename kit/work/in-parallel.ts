/**
 * For items that don't need each other, where one alone would mostly wait: does `work` for all, a few at a time, and
 * answers in their order. When it fails, nothing more is begun and nothing of it still runs. `hand` tells apart those
 * that are in work together.
 */
export async function inParallel<Item, Result>(
  items: readonly Item[],
  hands: number,
  work: (item: Item, place: number, hand: number) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  let next = 0;
  async function workOff(_: unknown, hand: number) {
    while (next < items.length) {
      const place = next++;
      try {
        results[place] = await work(items[place]!, place, hand);
      } catch (error) {
        next = items.length;
        throw error;
      }
    }
  }
  const ends = await Promise.allSettled(Array.from({ length: hands }, workOff));
  const failed = ends.find(({ status }) => status === 'rejected') as PromiseRejectedResult | undefined;
  if (failed) throw failed.reason;
  return results;
}
