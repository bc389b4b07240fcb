import type { CDM } from '../document.ts';
import type { CombinedSequence } from './combined.ts';
import type { MeasuredResult, OtdrNode, OtdrResults } from './otdr.ts';

/** A test of any type, for readers that look for OTDR measurements. */
export interface AnyTest extends Omit<OtdrNode, 'results'> {
  type?: string;
  schemaVersion?: string;
  /** Tests that the hollow-core analysis works on have their results here. */
  measuredResults?: MeasuredResult[];
  results?: { data?: { otdrResults?: OtdrResults; ravlSeqTests?: CombinedSequence } };
}

/** Returns the tests of a document, or none when it has no list of them. */
export function anyTestsOf(cdm: CDM | undefined): readonly (AnyTest | undefined)[] {
  const tests: unknown = cdm?.tests;
  return Array.isArray(tests) ? tests : [];
}
