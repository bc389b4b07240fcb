/**
 * Runs a piece of work. Returns its result, how long it took, and the longest time for which it blocked the event loop.
 */
export async function observe<T>(work: () => Promise<T>): Promise<{ result: T; ms: number; blockedMs: number }> {
  let blockedMs = 0;
  let last = performance.now();
  let watching = true;
  const measureTurn = () => {
    const now = performance.now();
    blockedMs = Math.max(blockedMs, now - last);
    last = now;
    if (watching) setImmediate(measureTurn);
  };
  setImmediate(measureTurn);
  const start = performance.now();
  const result = await work();
  const ms = performance.now() - start;
  await new Promise((resolve) => setImmediate(resolve));
  watching = false;
  return { result, ms, blockedMs };
}

/**
 * Returns a note for a figure: the longest time for which the event loop was blocked, and the memory that the process
 * uses.
 */
export function blockedNote(blockedMs: number): string {
  const memoryMb = Math.round(process.memoryUsage.rss() / 2 ** 20);
  return `blocked ${blockedMs.toFixed(0)} ms, ${memoryMb} MB`;
}
