import type { TraceSample } from '#cdm';
import { runningMedian } from './running-median.ts';

/** Replaces each sample by the median of an odd window around it. Lists shorter than the window stay as they are. */
export function movingMedianOptimized(samples: Float64Array, window: number): Float64Array {
  if (samples.length >= (window % 2 ? window : window + 1)) samples.set(runningMedian(samples, window));
  return samples;
}

/**
 * Replaces each sample by the mean of the window around it; an even window reaches one sample further back than
 * forward.
 */
export function movingAverage(samples: Float64Array, window = 2): void {
  if (window >= 1) samples.set(means(samples, -Math.floor(window / 2), window));
}

/** Replaces each sample by the mean of the window that ends with it. With `reverse` the window begins with it. */
export function causalMovingAverage(samples: Float64Array, window: number, reverse = false): Float64Array | undefined {
  if (!samples.length || window < 2) return undefined;
  samples.set(means(samples, reverse ? 0 : 1 - window, window));
  return samples;
}

/** Applies `causalMovingAverage` to the levels of a trace. */
export function causalMovingAverageTrace(trace: TraceSample[], window: number, reverse = false): TraceSample[] {
  const levels = causalMovingAverage(
    Float64Array.from(trace, ({ y }) => y),
    window,
    reverse,
  );
  levels?.forEach((y, i) => {
    trace[i]!.y = y;
  });
  return trace;
}

/**
 * Returns the mean of a window for each sample. `from` is the start of the window relative to the sample. At both ends
 * of the list, the window contains fewer samples.
 */
function means(samples: Float64Array, from: number, window: number): Float64Array {
  const sums = new Float64Array(samples.length + 1);
  for (let i = 0; i < samples.length; i++) sums[i + 1] = sums[i]! + samples[i]!;
  return samples.map((_, i) => {
    const first = Math.max(i + from, 0);
    const end = Math.min(i + from + window, samples.length);
    return (sums[end]! - sums[first]!) / (end - first);
  });
}

/** A first-order low-pass filter. It shows how a receiver of this bandwidth follows the light. */
export function firstOrderIir(
  samples: Float64Array,
  bandwidthHz: number,
  sampleSpacingS: number,
  amplification = 1,
): Float64Array {
  const bandwidth = bandwidthHz * sampleSpacingS;
  if (!(bandwidth > 0 && bandwidth <= 0.5))
    throw new RangeError(`bandwidth_hz * sample_spacing_s must be in (0, 0.5], got ${bandwidth}`);
  const keep = Math.exp(-2 * Math.PI * bandwidth);
  const gain = (1 - keep) * amplification;
  let level = 0;
  return samples.map((value) => {
    level = keep * level + gain * value;
    return level;
  });
}
