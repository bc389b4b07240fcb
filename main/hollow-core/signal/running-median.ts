import { bisectLeft } from 'd3-array';

/**
 * Returns the median of an odd window around each sample. Samples near the ends, where the window doesn't fit, stay as
 * they are. It counts how often each rank occurs in the window, which finds a median in a few steps for any width.
 */
export function runningMedian(samples: Float64Array, window: number): Float64Array {
  const result = samples.slice();
  const width = window % 2 ? window : window + 1;
  const half = (width - 1) / 2;
  if (half < 1 || half >= samples.length) return result;

  const values = distinct(samples);
  const ranks = samples.map((value) => bisectLeft(values, value));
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
  for (const value of sorted) {
    if (count && value === sorted[count - 1]) continue;
    sorted[count] = value;
    count++;
  }
  return sorted.subarray(0, count);
}

const RANKS_PER_BLOCK = 128; // about the square root of the usual number of ranks

/**
 * Counts the samples of each rank, and of each block of ranks. It remembers the block of the last median, since the
 * next one is near.
 */
class RankCounts {
  private readonly counts: Int32Array;
  private readonly blockCounts: Int32Array;
  private block = 0;
  private below = 0; // how many samples are in the blocks before `block`

  constructor(ranks: number) {
    this.counts = new Int32Array(ranks);
    this.blockCounts = new Int32Array(Math.ceil(ranks / RANKS_PER_BLOCK));
  }

  add(rank: number, count: number): void {
    const block = Math.floor(rank / RANKS_PER_BLOCK);
    this.counts[rank]! += count;
    this.blockCounts[block]! += count;
    if (block < this.block) this.below += count;
  }

  /** Returns the rank of the sample that has this index when all are sorted. */
  rankOf(index: number): number {
    while (this.below > index) {
      this.block--;
      this.below -= this.blockCounts[this.block]!;
    }
    while (this.below + this.blockCounts[this.block]! <= index) {
      this.below += this.blockCounts[this.block]!;
      this.block++;
    }
    let rank = this.block * RANKS_PER_BLOCK;
    for (let left = index - this.below - this.counts[rank]!; left >= 0; left -= this.counts[rank]!) rank++;
    return rank;
  }
}
