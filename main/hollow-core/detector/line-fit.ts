/** A straight line through the levels of a range of samples. */
export interface LsaResult {
  /** The first and the last sample of the range that was fitted. */
  readonly startIndex: number;
  readonly endIndex: number;
  readonly dx: number; // seconds between two samples
  slope: number; // dB per sample
  offset: number; // dB at sample 0
  rmsNoise: number; // dB
  rSquared: number;
}

/** Fits a line by least squares. */
export function performLSA(samples: Float64Array, startIndex: number, endIndex: number, dx: number): LsaResult {
  const mean = hcfMeanLevel(samples, startIndex, endIndex + 1);
  const middle = (startIndex + endIndex) / 2;
  let moment = 0;
  let spread = 0;
  for (let i = startIndex; i <= endIndex; i++) {
    moment += (i - middle) * (samples[i]! - mean);
    spread += (i - middle) ** 2;
  }
  const slope = spread ? moment / spread : 0;
  const fit = { startIndex, endIndex, dx, slope, offset: mean - slope * middle, rmsNoise: 0, rSquared: 1 };
  recomputeLsaStats(fit, samples);
  return fit;
}

export const lsaValue = ({ slope, offset }: LsaResult, index: number): number => slope * index + offset;

export function setLsaSlopeAndOffset(fit: LsaResult, slope: number, offset: number, samples: Float64Array): void {
  Object.assign(fit, { slope, offset });
  recomputeLsaStats(fit, samples);
}

/** Computes how well the line describes its samples. */
export function recomputeLsaStats(fit: LsaResult, samples: Float64Array): void {
  const { startIndex, endIndex } = fit;
  const mean = hcfMeanLevel(samples, startIndex, endIndex + 1);
  let residual = 0;
  let total = 0;
  for (let i = startIndex; i <= endIndex; i++) {
    residual += (samples[i]! - lsaValue(fit, i)) ** 2;
    total += (samples[i]! - mean) ** 2;
  }
  fit.rmsNoise = Math.sqrt(residual / (endIndex - startIndex + 1));
  fit.rSquared = total > 0 ? 1 - residual / total : 1;
}

/**
 * Limits the slope of a line to what fibre can have: it never rises, and loses at most `maxAttDbPerKm`. The level in
 * the middle of the line stays the same.
 */
export function forceLsaToFiberSlope(
  fit: LsaResult,
  maxAttDbPerKm: number,
  resolutionM: number,
  samples: Float64Array,
): void {
  const slope = Math.min(Math.max(fit.slope, (-maxAttDbPerKm * resolutionM) / 1000), 0);
  if (slope === fit.slope) return;
  const middle = (fit.startIndex + fit.endIndex) / 2;
  setLsaSlopeAndOffset(fit, slope, lsaValue(fit, middle) - slope * middle, samples);
}

/** Returns the mean of the samples from `from` up to, but not including, `to`; NaN for an empty range. */
export function hcfMeanLevel(samples: Float64Array, from: number, to: number): number {
  const range = samples.subarray(Math.max(0, Math.floor(from)), Math.max(0, Math.floor(to)));
  return range.reduce((sum, level) => sum + level, 0) / range.length;
}
