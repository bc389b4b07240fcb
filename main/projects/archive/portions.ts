export const MAX_DOCUMENTS = 100;
const FULL_BYTES = 1024 * 1024;

/**
 * Cuts a list of documents into portions. Each is small enough for one thread to read, and to be stored in one write
 * without blocking others.
 */
export async function* portions<Item>(
  items: Iterable<Item> | AsyncIterable<Item>,
  sizeOf: (item: Item) => number,
): AsyncGenerator<Item[]> {
  let portion: Item[] = [];
  let bytes = 0;
  for await (const item of items) {
    portion.push(item);
    bytes += sizeOf(item);
    if (portion.length < MAX_DOCUMENTS && bytes < FULL_BYTES) continue;
    yield portion;
    portion = [];
    bytes = 0;
  }
  if (portion.length) yield portion;
}
