import type { Fiber, TestRecord } from './test-record.ts';
import type { OtdrNode } from './otdr.ts';

/** A sequence of tests on one fibre, stored as one test. */
export type CombinedTest = TestRecord<'ravlin', { ravlSeqTests?: CombinedSequence }, object>;

export interface CombinedSequence {
  /** Has all wavelengths, in both directions if both were measured. */
  OTDR?: OtdrNode;
  bidirIlOrl?: IlOrlNode;
}

/** Insertion loss and optical return loss, measured from both ends. */
export interface IlOrlNode {
  configuration?: { fiber?: Fiber };
  results?: { status?: string; data?: { fiberLengthM?: number; measuredResults?: IlOrlResult[] } };
}

export interface IlOrlResult {
  wavelengthNm?: number;
  wavelength?: number;
  wavelengthTestStatus?: string;
  linkLossAtoBdB?: number;
  linkLossBtoAdB?: number;
  averageLossdB?: number;
  /** Return loss seen from end A, and from end B. */
  linkOrlAdB?: number;
  linkOrlBdB?: number;
  worstOrl?: number;
}
