/**
 * Does `work` for all items, up to `ahead` of them at a time, and gives the answers in their order. Nothing more is begun
 * than what is taken, so the memory stays flat; behind a large item nothing is, until its answer was taken.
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
