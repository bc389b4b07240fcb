/** Runs a piece of work and tells how long it took, and the longest time in which nothing else got its turn. */
export async function observe<T>(work: () => Promise<T>): Promise<{ result: T; ms: number; heldMs: number }> {
  let heldMs = 0;
  let last = performance.now();
  let watching = true;
  const look = () => {
    const now = performance.now();
    heldMs = Math.max(heldMs, now - last);
    last = now;
    if (watching) setImmediate(look);
  };
  setImmediate(look);
  const start = performance.now();
  const result = await work();
  const ms = performance.now() - start;
  await new Promise((resolve) => setImmediate(resolve));
  watching = false;
  return { result, ms, heldMs };
}

/** A note beside a figure: that longest time, and the memory that the process has now. */
export function held(heldMs: number): string {
  const memoryMb = Math.round(process.memoryUsage.rss() / 2 ** 20);
  return `held ${heldMs.toFixed(0)} ms, ${memoryMb} MB`;
}
