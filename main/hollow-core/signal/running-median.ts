import { bisectLeft } from 'd3-array';

/**
 * The median of the samples around each one, over an odd window; the first and the last half of a window stay as they
 * are. A tree of counts over the ranks of all samples finds each in log n steps, however wide the window is.
 */
export function runningMedian(samples: Float64Array, window: number): Float64Array {
  const result = samples.slice();
  const width = window % 2 ? window : window + 1;
  const half = (width - 1) / 2;
  if (half < 1 || half >= samples.length) return result;

  const values = distinct(samples);
  const ranks = Int32Array.from(samples, (value) => bisectLeft(values, value));
  const counts = new RankCounts(values.length);
  const filled = Math.min(width, samples.length);
  for (let i = 0; i < filled; i++) counts.add(ranks[i]!, 1);
  result[half] = values[counts.rankOf(half)]!;
  for (let i = width; i < samples.length; i++) {
    counts.add(ranks[i - width]!, -1);
    counts.add(ranks[i]!, 1);
    result[i - half] = values[counts.rankOf(half)]!;
  }
  return result;
}

function distinct(samples: Float64Array): Float64Array {
  const sorted = samples.slice().sort();
  let count = 0;
  for (const value of sorted) if (!count || value !== sorted[count - 1]) sorted[count++] = value;
  return sorted.subarray(0, count);
}

/** How many of each rank there are, as sums over ranges that double in length (a Fenwick tree). */
class RankCounts {
  private readonly sums: Int32Array;
  private readonly longest: number;

  constructor(ranks: number) {
    this.sums = new Int32Array(ranks + 1);
    this.longest = 2 ** Math.floor(Math.log2(ranks));
  }

  add(rank: number, count: number): void {
    for (let i = rank + 1; i < this.sums.length; i += i & -i) this.sums[i]! += count;
  }

  /** Rank of the entry at this place, from 0, when all are in order. */
  rankOf(place: number): number {
    let rank = 0;
    for (let step = this.longest; step; step >>= 1) {
      const sum = this.sums[rank + step];
      if (sum === undefined || sum > place) continue;
      rank += step;
      place -= sum;
    }
    return rank;
  }
}
