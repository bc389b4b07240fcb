export const DOCUMENTS = 100;
const BYTES = 1024 * 1024;

/** Cuts a long list of documents into what a worker takes at once, and what is written before others may write too. */
export async function* portions<Item>(
  items: Iterable<Item> | AsyncIterable<Item>,
  sizeOf: (item: Item) => number,
): AsyncGenerator<Item[]> {
  let portion: Item[] = [];
  let bytes = 0;
  for await (const item of items) {
    portion.push(item);
    bytes += sizeOf(item);
    if (portion.length < DOCUMENTS && bytes < BYTES) continue;
    yield portion;
    [portion, bytes] = [[], 0];
  }
  if (portion.length) yield portion;
}
