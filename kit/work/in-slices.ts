/** Lets the caller of long work follow and stop it. */
export interface Watch {
  /** Reports how much is done. If there is a `text`, it is shown instead of the numbers. */
  progress?(done: number, total: number, text?: string): void;
  /** When aborted, the work ends at the next point where nothing is half done. */
  stop?: AbortSignal;
}

/** Cuts a list into parts of `size` items. */
export const cut = <Item>(items: readonly Item[], size: number): Item[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, index) => items.slice(index * size, (index + 1) * size));

/** Calls `work` with one slice of the items after the other. In between it reports progress and can be stopped. */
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
