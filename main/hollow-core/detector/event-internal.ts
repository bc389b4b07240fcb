import type { LsaResult } from './line-fit.ts';

/** The fibre between two events. */
export interface FiberSection {
  readonly lengthS: number;
  /** Levels of the fitted line at the event before the section and at the event behind it, dB. */
  startCl: number;
  endCl: number;
  readonly lsa: LsaResult;
}

/** An event while the detector works on it. Values that were not measured are NaN. */
export interface EventInternal {
  // Counted in samples of the pass while the event is a candidate, later in samples of the trace. `endIdx` is included.
  startIdx: number;
  positionIdx: number;
  endIdx: number;
  // Seconds from the first sample of the trace.
  startS: number;
  positionS: number;
  endS: number;
  /** The limits of plain fibre where the event starts. */
  localMinLimit: number;
  localMaxLimit: number;
  /** The highest and the lowest value of the differential, dB. */
  maxPositiveValue: number;
  minNegativeValue: number;
  /**
   * The limit that the differential crossed first. The adapters of a loss profile have "initial", as they are known
   * before the search.
   */
  crossingType: 'upper' | 'lower' | 'initial';
  eventType?: 'loss' | 'reflectance' | 'neg_loss' | 'undetermined';
  /** How many further candidates were merged into this one. */
  mergedCount: number;
  /** Marks the two adapters of a loss profile. */
  attributes?: 'LOSS_PROFILE';
  loss: number; // dB
  rlPeak: number; // dB, level of the reflection
  rlPeakPositionS: number;
  previousFiber?: FiberSection;
  nextFiber?: FiberSection;
  /** Light leaves the hollow core here: at the second adapter, or at the last event when no adapters are known. */
  isBidiEndBoundary?: boolean;
}

export const notMeasured = { loss: NaN, rlPeak: NaN, rlPeakPositionS: NaN };
