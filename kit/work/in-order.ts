/**
 * Like `inParallel`, for more items than the memory holds: has up to `limit` of them in work, and gives the answers one
 * by one, in their order. Begins nothing more than what is taken, and nothing behind a large item until that was taken.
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
    answer.catch(() => undefined); // told when its turn comes
    running.push(answer);
    while (running.length >= (isLarge(item) ? 1 : limit)) yield await running.shift()!;
  }
  for (const answer of running) yield await answer;
}
