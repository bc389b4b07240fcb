import type { LsaResult } from './line-fit.ts';

/** The fibre between two events. */
export interface FiberSection {
  readonly lengthS: number;
  /** The line's level where the fibre leaves the event before it, and where it reaches the next, dB. */
  startCl: number;
  endCl: number;
  readonly lsa: LsaResult;
}

/** An event as the detector knows it; what was not measured is not a number. */
export interface EventInternal {
  // Samples: of the pass as long as it is a candidate there, then of the trace. The last one belongs to the event.
  startIdx: number;
  positionIdx: number;
  endIdx: number;
  // Seconds from the first sample of the trace.
  startS: number;
  positionS: number;
  endS: number;
  /** The limits of plain fibre at its start. */
  localMinLimit: number;
  localMaxLimit: number;
  /** The extremes of the differential, dB. */
  maxPositiveValue: number;
  minNegativeValue: number;
  /** Which limit was crossed first; "initial" was given from outside. */
  crossingType: 'upper' | 'lower' | 'initial';
  eventType?: 'loss' | 'reflectance' | 'neg_loss' | 'undetermined';
  /** Further candidates that became part of it. */
  mergedCount: number;
  /** Marks the two adaptors of a loss profile. */
  attributes?: 'LOSS_PROFILE';
  loss: number; // dB
  rlPeak: number; // dB, level of the reflection
  rlPeakPositionS: number;
  previousFiber?: FiberSection;
  nextFiber?: FiberSection;
  /** Light leaves the hollow core here: the second adaptor, or the last event where no adaptors are known. */
  isBidiEndBoundary?: boolean;
}

export const notMeasured = { loss: NaN, rlPeak: NaN, rlPeakPositionS: NaN };
