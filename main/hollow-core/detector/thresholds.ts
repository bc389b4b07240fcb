import { findEndOfSignalIdxBack, groupMeans } from '../signal/dsp-tools.ts';
import { firstOrderIir } from '../signal/filters.ts';
import { histogram } from '../signal/histogram.ts';
import { type DetectionPass, metresPerRoundTripSecond, type SpliceDetection } from './splice-detection.ts';

/** The backscattered light itself fluctuates by this much, because it has several wavelengths. */
const RAW_OPT_NOISE_DEFAULT = 0.15; // dB
/** Fluctuations that are further apart than this are independent. */
const OPT_NOISE_COHERENCE_S = 200e-9;
const HISTOGRAM_BINS = 99;
/** At least this share of the samples with a signal has to look like plain fibre. */
const MIN_FIBER_SHARE = 0.3;

/** How receivers recover from strong light. Without this the loss of adapters is 0.2 dB off instead of 0.1. */
const DEFAULT_TAILING_POLES = [
  { bandwidthHz: 400e3, amplification: 0.004 },
  { bandwidthHz: 60e3, amplification: 0.0005 },
];

/**
 * Finds the range that the differential has in plain fibre, and stores its limits in the pass. Returns false when too
 * few samples look like plain fibre.
 */
export function computeThresholds(detection: SpliceDetection, pass: DetectionPass): boolean {
  return thresholdMethods[detection.params.thresholdMethod](detection, pass);
}

/**
 * Most samples show plain fibre, so the limits are set on both sides of the main peak of their histogram. They are
 * further apart where the noise is strong.
 */
function computeThresholdsHistogram(detection: SpliceDetection, pass: DetectionPass): boolean {
  const { params } = detection;
  const { diffSamples, filteredSamples, filteredNoiseLevelDb, filterLengthSamples } = pass;
  const { edges, binWidth } = fiberRange(detection, pass);
  const [from, to] = fiberBetweenAdapters(detection, pass);
  const { counts } = histogram(diffSamples.subarray(from, to), edges);
  const smooth = counts.map((count, k) => ((counts[k - 1] ?? 0) + count + (counts[k + 1] ?? 0)) / 3);
  const halfHeight = smooth.reduce((most, count) => Math.max(most, count), 0) / 2;
  if (!halfHeight) return false;

  const centre = (bin: number) => edges[0]! + (bin + 0.5) * binWidth;
  const left = centre(firstReaching(smooth, halfHeight));
  const right = centre(HISTOGRAM_BINS - 1 - firstReaching(smooth.toReversed(), halfHeight));
  const middle = (left + right) / 2;
  const reach = ((params.histExpand || 3.5) * (right - left)) / 2;

  const samplesInside = counts.reduce(
    (sum, count, k) => (Math.abs(centre(k) - middle) <= reach ? sum + count : sum),
    0,
  );
  const end = findEndOfSignalIdxBack(filteredSamples, filteredNoiseLevelDb + 6.5, filterLengthSamples);
  const signalSamples = Math.min(end > 0 ? end : filteredSamples.length, to) - from;
  if (samplesInside / signalSamples < MIN_FIBER_SHARE) return false;

  const sigma = params.rmsSigma || 4;
  const noise = snrOf(detection, pass).map((snr) => 5 * Math.log10(1 + sigma / 10 ** (snr / 5)));
  pass.diffFiberAtt = middle;
  pass.upperLimit = diffSamples.map((_, i) => middle + reach + noise[i]!);
  pass.lowerLimit = diffSamples.map((_, i) => middle - reach - noise[i]!);
  return true;
}

/**
 * Returns the range of samples that the histogram counts. When the adapters are known, it is the fibre between them,
 * since on a short link most samples show the cables.
 */
function fiberBetweenAdapters({ otdrTest, deltaT }: SpliceDetection, pass: DetectionPass): [from: number, to: number] {
  const { startEndIdx = 0, endIdx = Infinity } = otdrTest.hcfBoundaryIndices ?? {};
  const inPass = (index: number) => Math.min(Math.round((index * deltaT) / pass.deltaT), pass.diffSamples.length);
  return [inPass(startEndIdx), inPass(endIdx)];
}

/** The names `hampel` and `sliding_pipe` are accepted, but use the histogram too. */
const thresholdMethods = {
  histogram: computeThresholdsHistogram,
  hampel: computeThresholdsHistogram,
  sliding_pipe: computeThresholdsHistogram,
};

/**
 * Returns the bins of the histogram. They reach from the least to the most that plain fibre can lose over the span of
 * the differential.
 */
function fiberRange({ params, otdrTest }: SpliceDetection, pass: DetectionPass) {
  const { deltaT, diffLengthSamples, filterLengthSamples } = pass;
  const spanKm = (diffLengthSamples * deltaT * metresPerRoundTripSecond(otdrTest.indexOfRefraction)) / 1000;
  const averaged = Math.max(1, (filterLengthSamples * deltaT) / OPT_NOISE_COHERENCE_S);
  const noiseDb = 5 * Math.log10((10 ** (RAW_OPT_NOISE_DEFAULT / 5) - 1) / Math.sqrt(averaged) + 1);
  const lowest = params.minFiberAttenuation * spanKm - noiseDb;
  const binWidth = (params.maxFiberAttenuation * spanKm + noiseDb - lowest) / HISTOGRAM_BINS;
  return { binWidth, edges: Float64Array.from({ length: HISTOGRAM_BINS + 1 }, (_, k) => lowest + k * binWidth) };
}

/** Returns where the counts first reach a height, which can be between two bins. */
function firstReaching(counts: Float64Array, height: number): number {
  const next = counts.findIndex((count, k) => k > 0 && count >= height);
  if (next < 1) return 0;
  const below = counts[next - 1]!;
  const above = counts[next]!;
  return below < height ? next - 1 + (height - below) / (above - below) : next - 1;
}

function snrOf(detection: SpliceDetection, pass: DetectionPass): Float64Array {
  const { snrProfile, noiseFloor98Db } = detection.otdrTest;
  return snrProfile?.length
    ? getDownsampledSnrProfile(detection, pass, snrProfile, noiseFloor98Db - pass.filteredNoiseLevelDb + 1.5)
    : generateSNRProfile(detection, pass);
}

const groupOf = ({ deltaT }: SpliceDetection, pass: DetectionPass) => Math.round(pass.deltaT / deltaT);

export function getDownsampledSnrProfile(
  detection: SpliceDetection,
  pass: DetectionPass,
  snrProfile: Float64Array,
  deltaDb: number,
): Float64Array {
  const group = groupOf(detection, pass);
  return pass.filteredSamples.map((_, i) => {
    const snr = snrProfile[Math.min(i * group, snrProfile.length - 1)]! + deltaDb;
    return Math.min(Math.max(snr, 0), 40);
  });
}

export const generateSNRProfile = (detection: SpliceDetection, pass: DetectionPass): Float64Array =>
  getDownsampledLossProfile(detection, pass).map((db) => db - pass.filteredNoiseLevelDb);

export function getDownsampledLossProfile(detection: SpliceDetection, pass: DetectionPass): Float64Array {
  const group = groupOf(detection, pass);
  if (group === 1) return detection.rbsProfile;
  return groupMeans(detection.rbsProfile, group, pass.diffSamples.length + pass.diffLengthSamples);
}

/** Marks the samples where much of the light is the tail of a reflection. */
export function computeTailingThreshold(detection: SpliceDetection, pass: DetectionPass): void {
  const { linearTrace, deltaT, otdrTest } = detection;
  const tails = DEFAULT_TAILING_POLES.map(({ bandwidthHz, amplification }) =>
    firstOrderIir(linearTrace, bandwidthHz, deltaT, amplification),
  );
  const group = Math.max(1, groupOf(detection, pass));
  const first = Math.round(pass.firstSampleTof / deltaT);
  const floor = 10 ** (otdrTest.noiseFloor98Db / 5);
  pass.tailingMask = Uint8Array.from(pass.filteredSamples, (_, j) => {
    const i = Math.min(first + j * group, linearTrace.length - 1);
    const tail = tails.reduce((sum, light) => sum + light[i]!, 0);
    return Number(tail > linearTrace[i]! / 8 && tail > floor);
  });
}
