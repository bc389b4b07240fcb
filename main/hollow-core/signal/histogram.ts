import { bisectRight } from 'd3-array';

/** `binEdges` has one entry more than `counts`. */
export interface Histogram {
  counts: Float64Array;
  binEdges: Float64Array;
}

/**
 * Counts samples in the given bins, or in a number of bins from the smallest to the largest sample. The last bin
 * includes its upper edge.
 */
export function histogram(samples: Float64Array, bins: number | Float64Array): Histogram {
  const binEdges = typeof bins === 'number' ? evenEdges(samples, bins) : bins;
  const counts = new Float64Array(binEdges.length - 1);
  const last = binEdges[counts.length]!;
  for (const sample of samples) {
    if (!(sample >= binEdges[0]! && sample <= last)) continue;
    counts[Math.min(bisectRight(binEdges, sample) - 1, counts.length - 1)]!++;
  }
  return { counts, binEdges };
}

function evenEdges(samples: Float64Array, bins: number): Float64Array {
  let smallest = samples.length ? Infinity : 0;
  let largest = samples.length ? -Infinity : 0;
  for (const sample of samples) {
    smallest = Math.min(smallest, sample);
    largest = Math.max(largest, sample);
  }
  return Float64Array.from({ length: bins + 1 }, (_, i) => smallest + (i * (largest - smallest)) / bins);
}

/** The main peak of a histogram. All values but the sum are in the unit of the samples. */
export interface HistogramDistribution {
  centerOfMass: number;
  widthLeft: number;
  widthRight: number;
  expandedLower: number;
  expandedUpper: number;
  /** The number of samples in the bins inside the expanded range. */
  sumInRange: number;
}

/**
 * Measures the main peak of a histogram. When the peak reaches the last bin, its right width is unknown: `widthRight`
 * and `expandedUpper` are NaN, and `sumInRange` is 0.
 */
export function analyzeHistogramDistribution(
  { counts, binEdges }: Histogram,
  thresholdPct = 25,
  expansionMult = 2,
): HistogramDistribution {
  const centre = (bin: number) => (binEdges[bin]! + binEdges[bin + 1]!) / 2;
  const sumOf = (value: (bin: number) => number) => counts.reduce((sum, _, bin) => sum + value(bin), 0);
  const highest = Math.max(...counts);
  if (!(highest > 0)) throw new RangeError('Cannot analyze histogram with all zero counts');

  const threshold = (highest * thresholdPct) / 100;
  let left = counts.indexOf(highest);
  let right = left;
  while (counts[left - 1]! >= threshold) left--;
  while (counts[right + 1]! >= threshold) right++;
  const inPeak = (bin: number) => (bin >= left && bin <= right ? counts[bin]! : 0);

  const centerOfMass = sumOf((bin) => inPeak(bin) * centre(bin)) / sumOf(inPeak);
  const widthLeft = binEdges[left]!;
  const widthRight = centre(right + 1);
  const expandedLower = centerOfMass - expansionMult * (centerOfMass - widthLeft);
  const expandedUpper = centerOfMass + expansionMult * (widthRight - centerOfMass);
  const sumInRange = sumOf((bin) => (centre(bin) >= expandedLower && centre(bin) <= expandedUpper ? counts[bin]! : 0));
  return { centerOfMass, widthLeft, widthRight, expandedLower, expandedUpper, sumInRange };
}

/** Returns the value below which each percentage of the samples lies; NaN when there are no samples. */
export function percentilesFromHistogram(
  counts: ArrayLike<number>,
  binEdges: ArrayLike<number>,
  percentages: readonly number[],
): number[] {
  const bins = Array.from(counts);
  const total = bins.reduce((sum, count) => sum + count, 0);
  let sum = 0;
  const shares = bins.map((count) => {
    sum += count;
    return sum / total;
  });
  return percentages.map((percentage) => {
    if (!total) return NaN;
    const reached = shares.findIndex((share) => share >= percentage / 100);
    const bin = reached < 0 ? bins.length - 1 : reached;
    const from = shares[bin - 1] ?? 0;
    const to = shares[bin]!;
    const part = to === from ? 0 : Math.min(Math.max((percentage / 100 - from) / (to - from), 0), 1);
    return binEdges[bin]! + part * (binEdges[bin + 1]! - binEdges[bin]!);
  });
}
