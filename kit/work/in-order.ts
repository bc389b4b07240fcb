/**
 * Like `inParallel`, for more items than the memory holds: has up to `ahead` of them in work, and gives the answers one
 * by one, in their order. Begins nothing more than what is taken, and nothing behind a large item until that was taken.
 */
export async function* inOrder<Item, Answer>(
  items: Iterable<Item> | AsyncIterable<Item>,
  ahead: number,
  work: (item: Item) => Promise<Answer>,
  isLarge: (item: Item) => boolean = () => false,
): AsyncGenerator<Answer> {
  const begun: Promise<Answer>[] = [];
  for await (const item of items) {
    const answer = work(item);
    answer.catch(() => undefined); // told when its turn comes
    begun.push(answer);
    while (begun.length >= (isLarge(item) ? 1 : ahead)) yield await begun.shift()!;
  }
  for (const answer of begun) yield await answer;
}
