const TARGET_WINDOW_SAMPLES = 20;
const MAX_SPACING_S = 200e-9;
const MIN_LINEAR_VALUE = 1e-20;

export const dbToLinear = (levels: ArrayLike<number>) => Float64Array.from(levels, (db) => 10 ** (db / 10));
export const linearToDb = (values: ArrayLike<number>) =>
  Float64Array.from(values, (value) => 10 * Math.log10(Math.max(value, MIN_LINEAR_VALUE)));

/** Rounds to the nearest whole number; an exact half goes to the even neighbour. */
export function roundHalfEven(x: number): number {
  const below = Math.floor(x);
  if (x - below !== 0.5) return Math.round(x);
  return below % 2 ? below + 1 : below;
}

/** Returns how far each sample lies above the one `lenDiff` further on; 0 where there is none. */
export function diffTrace(trace: Float64Array, lenDiff: number): Float64Array {
  if (!(lenDiff > 0 && Number.isFinite(lenDiff))) return new Float64Array();
  const end = trace.length - lenDiff;
  return trace.map((value, i) => (i < end ? value - trace[i + lenDiff]! : 0));
}

export interface CausalMeanFilterResult {
  filteredSamples: Float64Array;
  adjustedDeltaT: number; // seconds
  adjustedFilterWindow: number; // filtered samples
}

/**
 * Returns the mean of each sample and those before it. To be faster with long windows, it first replaces groups of
 * samples by their mean. The groups are at most 200 ns long.
 */
export function causalMeanFilterDownsample(
  samples: Float64Array,
  filterWindow: number,
  deltaT: number,
): CausalMeanFilterResult {
  if (!samples.length) return { filteredSamples: samples, adjustedDeltaT: deltaT, adjustedFilterWindow: filterWindow };
  if (filterWindow < 1) throw new RangeError(`filterWindow must be >= 1, got ${filterWindow}`);
  const maxGroup = Math.max(1, roundHalfEven(MAX_SPACING_S / deltaT));
  const group = Math.min(groupSizeFor(filterWindow), maxGroup);
  return filterGroupMeans(samples, group, roundHalfEven(filterWindow / group), deltaT);
}

/** Returns how many samples to replace by their mean. A long window then still has about 20 values. */
export const groupSizeFor = (window: number) =>
  window > TARGET_WINDOW_SAMPLES ? Math.max(1, Math.floor(window / TARGET_WINDOW_SAMPLES)) : 1;

export function filterGroupMeans(
  samples: Float64Array,
  group: number,
  window: number,
  deltaT: number,
): CausalMeanFilterResult {
  const grouped = group === 1 ? samples : groupMeans(samples, group);
  const filteredSamples = new Float64Array(grouped.length);
  for (let i = 0; i < grouped.length; i++) {
    const first = Math.max(0, i - window + 1);
    // A running sum would carry rounding errors of a peak into the weak light behind it.
    let sum = 0;
    for (let j = first; j <= i; j++) sum += grouped[j]!;
    filteredSamples[i] = sum / (i - first + 1);
  }
  return { filteredSamples, adjustedDeltaT: group * deltaT, adjustedFilterWindow: window };
}

/** Returns the mean of each group of samples. The last group may have fewer samples. */
export function groupMeans(samples: Float64Array, group: number, groups = Math.ceil(samples.length / group)) {
  return Float64Array.from({ length: groups }, (_, i) => {
    const members = samples.subarray(i * group, (i + 1) * group);
    return members.length ? members.reduce((sum, value) => sum + value, 0) / members.length : 0;
  });
}

export function countZeroCrossings(signal: ArrayLike<number>, threshold: number): number {
  let count = 0;
  for (let i = 1; i < signal.length; i++) if (signal[i]! > threshold !== signal[i - 1]! > threshold) count++;
  return count;
}

/** Returns the index behind the last run of at least `consecutiveSamples` above the level, or -1. */
export function findEndOfSignalIdxBack(samples: Float64Array, level: number, consecutiveSamples = 1): number {
  let count = 0;
  for (let i = samples.length - 1; i >= 0; i--) {
    count = samples[i]! > level ? count + 1 : 0;
    if (count === consecutiveSamples) return i + consecutiveSamples;
  }
  return -1;
}

/**
 * Returns the index before the first run of at least `consecutiveSamples` above the level; -1 when there is none or
 * when it begins the list.
 */
export function findEndOfSignalIdxFwd(samples: Float64Array, level: number, consecutiveSamples = 1): number {
  let count = 0;
  for (let i = 0; i < samples.length; i++) {
    count = samples[i]! > level ? count + 1 : 0;
    if (count === consecutiveSamples) return i - consecutiveSamples;
  }
  return -1;
}
