/**
 * Does `work` for all items, a few at a time, and answers in their order. When it fails, nothing more is begun and nothing
 * of it still runs.
 */
export async function inParallel<Item, Result>(
  items: readonly Item[],
  hands: number,
  work: (item: Item, place: number) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  let next = 0;
  async function hand() {
    while (next < items.length) {
      const place = next++;
      try {
        results[place] = await work(items[place]!, place);
      } catch (error) {
        next = items.length;
        throw error;
      }
    }
  }
  const ends = await Promise.allSettled(Array.from({ length: hands }, hand));
  const failed = ends.find(({ status }) => status === 'rejected') as PromiseRejectedResult | undefined;
  if (failed) throw failed.reason;
  return results;
}

export const cut = <Item>(items: readonly Item[], size: number): Item[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, place) => items.slice(place * size, (place + 1) * size));
