import { median } from 'd3-array';

/** Metres: as long as two pulses, within these. */
const SHORTEST_WINDOW_M = 20;
const LONGEST_WINDOW_M = 350;

/**
 * Subtracts the level at which the light enters the link: that of the first window in which the trace is steady. Without
 * one the levels stay as they are.
 */
export function setInjlevelToZero(
  levels: Float64Array,
  pulseM: number,
  sampleM: number,
  stableDb = 0.25,
  longestSearchM = 5000,
): Float64Array {
  const windowM = Math.min(Math.max(2 * pulseM, SHORTEST_WINDOW_M), LONGEST_WINDOW_M);
  const window = Math.round(windowM / sampleM);
  const starts = Math.min(Math.round(longestSearchM / sampleM), levels.length - window);
  if (window < 5) return levels;
  for (let start = 0; start < starts; start++) {
    const inside = levels.subarray(start, start + window);
    const restless = lastRestless(inside, 2 * stableDb);
    if (restless >= 0) {
      start += restless; // in every window up to there
      continue;
    }
    const level = median(inside)!;
    if (inside.every((db) => Math.abs(db - level) <= stableDb)) return levels.map((db) => db - level);
  }
  return levels;
}

/** The last sample that differs by more from one behind it. */
function lastRestless(levels: Float64Array, mostDb: number): number {
  let [low, high] = [Infinity, -Infinity];
  for (let i = levels.length - 1; i >= 0; i--) {
    low = Math.min(low, levels[i]!);
    high = Math.max(high, levels[i]!);
    if (high - low > mostDb) return i;
  }
  return -1;
}
