/** What long work gets from whoever waits for it. */
export interface Watch {
  /** Shows how far it is; `text` takes the place of the plain figures. */
  progress?(done: number, total: number, text?: string): void;
  /** The work ends at the next place where nothing is left half done. */
  stop?: AbortSignal;
}

export const cut = <Item>(items: readonly Item[], size: number): Item[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, index) => items.slice(index * size, (index + 1) * size));

/** For long work on many items: a call for each thousand, so that progress shows and it can be stopped in between. */
export async function inSlices<Item>(
  all: readonly Item[],
  work: (slice: readonly Item[]) => Promise<unknown>,
  { progress, stop }: Watch = {},
  size = 1000,
): Promise<void> {
  let done = 0;
  for (const slice of cut(all, size)) {
    if (stop?.aborted) return;
    await work(slice);
    done += slice.length;
    progress?.(done, all.length);
  }
}
