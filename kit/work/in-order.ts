/**
 * Like `inParallel`, but for more items than fit into memory. Runs `work` for up to `limit` items at a time, and yields
 * the results one by one, in order. When the caller takes no results, no further work starts. After a large item
 * nothing starts until its result was taken.
 */
export async function* inOrder<Item, Answer>(
  items: Iterable<Item> | AsyncIterable<Item>,
  limit: number,
  work: (item: Item) => Promise<Answer>,
  isLarge: (item: Item) => boolean = () => false,
): AsyncGenerator<Answer> {
  const running: Promise<Answer>[] = [];
  for await (const item of items) {
    const answer = work(item);
    answer.catch(() => undefined); // thrown when the caller takes this result
    running.push(answer);
    while (running.length >= (isLarge(item) ? 1 : limit)) yield await running.shift()!;
  }
  for (const answer of running) yield await answer;
}
