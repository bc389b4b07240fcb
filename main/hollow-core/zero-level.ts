import { median } from 'd3-array';

/** The level is measured over two pulse lengths, limited to this range. */
const MIN_WINDOW_M = 20;
const MAX_WINDOW_M = 350;

/**
 * Subtracts the level at which the light enters the link: that of the first window in which the trace is steady.
 * Without such a window the levels stay as they are.
 */
export function setInjlevelToZero(
  levels: Float64Array,
  pulseM: number,
  sampleM: number,
  stableDb = 0.25,
  longestSearchM = 5000,
): Float64Array {
  const windowM = Math.min(Math.max(2 * pulseM, MIN_WINDOW_M), MAX_WINDOW_M);
  const window = Math.round(windowM / sampleM);
  const starts = Math.min(Math.round(longestSearchM / sampleM), levels.length - window);
  if (window < 5) return levels;
  for (let start = 0; start < starts; start++) {
    const inside = levels.subarray(start, start + window);
    const lastUnsteady = lastUnsteadyIndex(inside, 2 * stableDb);
    if (lastUnsteady >= 0) {
      start += lastUnsteady; // all windows that contain this sample are unsteady too
      continue;
    }
    const level = median(inside)!;
    if (inside.every((db) => Math.abs(db - level) <= stableDb)) return levels.map((db) => db - level);
  }
  return levels;
}

/** Returns the index of the last sample that differs by more than `maxChangeDb` from one behind it, or -1. */
function lastUnsteadyIndex(levels: Float64Array, maxChangeDb: number): number {
  let lowest = Infinity;
  let highest = -Infinity;
  for (let i = levels.length - 1; i >= 0; i--) {
    lowest = Math.min(lowest, levels[i]!);
    highest = Math.max(highest, levels[i]!);
    if (highest - lowest > maxChangeDb) return i;
  }
  return -1;
}
