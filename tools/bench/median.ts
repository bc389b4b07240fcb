/** Median milliseconds of a piece of work, after it has warmed up. */
export function medianMs(work: () => unknown, runs = 15): number {
  const times = Array.from({ length: runs + 3 }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return times.slice(3).sort((a, b) => a - b)[runs >> 1]!;
}
