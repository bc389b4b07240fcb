import type { AssetInfo } from './results/test-record.ts';
import type { CdmTest } from './test-types.ts';

/**
 * A result document. Documents come from many instruments and only a few members are checked before one is stored
 * (`cdmSchema`), so everything else may be missing.
 */
export interface CDM<Test = CdmTest> {
  cdmVersion?: string;
  assetInfo: AssetInfo;
  /** The first test decides the document's test type. */
  tests: [Test, ...Test[]];
  workflow?: {
    workOrderId?: string;
    /** Name of the job's template. */
    typeName?: string;
    techInfo?: { techId?: string; teamTechIds?: readonly string[] };
  };
  /** Checksum of the rest of an exported document. */
  checkSum?: string;
  /** The id under which the result is stored. Only documents that were read from a project have it. */
  _docId?: string;
}

/** Documents have this number in place of a value that the instrument could not determine. */
export const LINK_LOSS_SENTINEL = -99999;
