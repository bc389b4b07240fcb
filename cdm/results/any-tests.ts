import type { CDM } from '../document.ts';
import type { CombinedSequence } from './combined.ts';
import type { MeasuredResult, OtdrNode, OtdrResults } from './otdr.ts';

/** A test of any type, for readers that look for OTDR measurements. */
export interface AnyTest extends Omit<OtdrNode, 'results'> {
  type?: string;
  schemaVersion?: string;
  /** Tests that the hollow-core analysis has at hand hold them here. */
  measuredResults?: MeasuredResult[];
  results?: { data?: { otdrResults?: OtdrResults; ravlSeqTests?: CombinedSequence } };
}

/** The tests of any document, even of one without a list of them. */
export function anyTestsOf(cdm: CDM | undefined): readonly (AnyTest | undefined)[] {
  const tests: unknown = cdm?.tests;
  return Array.isArray(tests) ? tests : [];
}
