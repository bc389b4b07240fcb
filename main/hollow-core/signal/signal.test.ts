import assert from 'node:assert/strict';
import { test } from 'node:test';
import * as dsp from './dsp-tools.ts';
import { xcorrFull } from './cross-correlation.ts';
import * as filters from './filters.ts';
import { analyzeHistogramDistribution, histogram, percentilesFromHistogram } from './histogram.ts';

const list = (...values: number[]) => Float64Array.from(values);
const rounded = (values: Iterable<number>) => Array.from(values, (value) => Number(value.toFixed(3)));
const oneTo = (last: number) => Float64Array.from({ length: last }, (_, i) => i + 1);

for (const [values, window, expected] of [
  [[1, 5, 2, 8, 3, 9, 4], 3, [1, 2, 5, 3, 8, 4, 4]],
  [[1, 5, 2, 8, 3, 9, 4], 2, [1, 2, 5, 3, 8, 4, 4]],
  [[3, 1, 2], 5, [3, 1, 2]],
  [[2, 2, 9, 2, 2, 1], 5, [2, 2, 2, 2, 2, 1]],
  [[1, 2], 0, [1, 2]],
] as const)
  test(`moving median of ${values} over ${window}`, () =>
    assert.deepEqual(Array.from(filters.movingMedianOptimized(list(...values), window)), expected));

test('moving averages, before, behind and around each sample', () => {
  const centred = [3, 2].map((window) => {
    const samples = oneTo(5);
    filters.movingAverage(samples, window);
    return Array.from(samples);
  });
  assert.deepEqual(centred, [
    [1.5, 2, 3, 4, 4.5],
    [1, 1.5, 2.5, 3.5, 4.5],
  ]);
  assert.deepEqual(Array.from(filters.causalMovingAverage(oneTo(5), 3)!), [1, 1.5, 2, 3, 4]);
  const trace = [1, 2, 3, 4, 5].map((y) => ({ x: 7, y }));
  assert.deepEqual(
    filters.causalMovingAverageTrace(trace, 3, true).map(({ x, y }) => [x, y]),
    [2, 3, 4, 4.5, 5].map((y) => [7, y]),
  );
});

test('a low pass rises towards its amplification, and refuses a bandwidth that is too large for the samples', () => {
  const level = filters.firstOrderIir(new Float64Array(100).fill(1), 0.1, 1, 2).at(-1)!;
  assert.ok(Math.abs(level - 2) < 1e-9);
  assert.throws(() => filters.firstOrderIir(list(), 0.6, 1), /must be in \(0, 0.5\], got 0.6/);
});

for (const [window, deltaNs, group, used] of [
  [21, 1, 1, 21],
  [40, 1, 2, 20],
  [90, 1, 4, 22],
  [400, 20, 10, 40],
  [50, 80, 2, 25],
  [48, 150, 1, 48],
] as const)
  test(`a mean over ${window} samples of ${deltaNs} ns takes groups of ${group}`, () => {
    const result = dsp.causalMeanFilterDownsample(oneTo(1000), window, deltaNs * 1e-9);
    assert.equal(result.adjustedFilterWindow, used);
    assert.equal(result.filteredSamples.length, Math.ceil(1000 / group));
  });

test('samples left over make a group of their own', () => {
  const { filteredSamples } = dsp.causalMeanFilterDownsample(oneTo(7), 70, 1e-9);
  assert.deepEqual(rounded(filteredSamples), [2, 3.5, 4.667]);
});

test('finds where a signal ends and begins', () => {
  const signal = list(-10, -8, -6, -5, -4, -15, -20, -25);
  assert.deepEqual(
    [3, 5].map((run) => dsp.findEndOfSignalIdxBack(signal, -10, run)),
    [5, -1],
  );
  assert.equal(dsp.findEndOfSignalIdxFwd(list(-30, -30, -5, -4, -3), -10, 2), 1);
  assert.equal(dsp.findEndOfSignalIdxFwd(list(-5, -4, -30), -10, 2), -1);
  assert.equal(dsp.countZeroCrossings([1, 3, 2, 4, 2, 3, 1], 2.5), 6);
  assert.deepEqual(Array.from(dsp.diffTrace(list(10, 9, 8, 7, 6), 2)), [2, 2, 2, 0, 0]);
  assert.deepEqual([0.5, 1.5, 2.5, -1.5, -2.5, 2.75].map(dsp.roundHalfEven), [0, 2, 2, -2, -2, 3]);
});

test('the correlation is highest where one signal lies on the other', () => {
  assert.deepEqual(rounded(xcorrFull(list(1, 2, 3), list(2, 1, 0.5))), [0.5, 2, 5.5, 7, 6]);
  assert.deepEqual(rounded(xcorrFull(list(3), list(4))), [12]);
  assert.equal(xcorrFull(list(), list(1)).length, 0);
});

test('histograms and their peaks', () => {
  assert.deepEqual(Array.from(histogram(list(0, 1, 2, 3, 4), 4).counts), [1, 1, 1, 2]);
  assert.deepEqual(Array.from(histogram(list(5, 5, 5), 3).counts), [0, 0, 3]);
  const peak = analyzeHistogramDistribution({
    counts: list(0, 2, 8, 10, 4, 1, 0),
    binEdges: list(0, 1, 2, 3, 4, 5, 6, 7),
  });
  assert.deepEqual(rounded(Object.values(peak)), rounded([73 / 22, 2, 5.5, 15 / 22, 169 / 22, 25]));
  const atEnd = analyzeHistogramDistribution({ counts: list(1, 1, 4, 4), binEdges: list(0, 1, 2, 3, 4) }, 50);
  assert.deepEqual([atEnd.widthRight, atEnd.sumInRange], [NaN, 0]);
  assert.deepEqual(percentilesFromHistogram([0, 4, 0], [0, 1, 2, 3], [50, 0, 100]), [1.5, 0, 2]);
});
