/** What long work gets from whoever waits for it. */
export interface Watch {
  /** Shows how far it is; `text` takes the place of the plain figures. */
  progress?(done: number, total: number, text?: string): void;
  /** The work ends at the next place where nothing is left half done. */
  stop?: AbortSignal;
}

/** One call of `work` for each thousand, so that progress shows and the user can stop between them. */
export async function inSlices<Item>(
  all: readonly Item[],
  work: (slice: readonly Item[]) => Promise<unknown>,
  { progress, stop }: Watch = {},
  size = 1000,
): Promise<void> {
  for (let done = 0; done < all.length && !stop?.aborted;) {
    const slice = all.slice(done, done + size);
    await work(slice);
    done += slice.length;
    progress?.(done, all.length);
  }
}
