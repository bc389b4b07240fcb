/**
 * Like `inParallel`, but for more items than fit into memory. Runs `work` for up to `limit` items at a time, and yields
 * the results one by one, in order. When the caller takes no results, no further work starts. After a large item
 * nothing starts until its result was taken.
 */
export async function* inOrder<Item, Result>(
  items: Iterable<Item> | AsyncIterable<Item>,
  limit: number,
  work: (item: Item) => Promise<Result>,
  isLarge: (item: Item) => boolean = () => false,
): AsyncGenerator<Result> {
  const running: Promise<Result>[] = [];
  for await (const item of items) {
    const result = work(item);
    result.catch(() => undefined); // the error is thrown later, when the caller takes this result
    running.push(result);
    while (running.length >= (isLarge(item) ? 1 : limit)) yield await running.shift()!;
  }
  for (const result of running) yield await result;
}
