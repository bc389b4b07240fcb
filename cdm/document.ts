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
  /** Seal over the exported body. */
  checkSum?: string;
  /** Set on decoded documents: the id under which the result is stored. */
  _docId?: string;
}

/** The instrument that made a result. */
export interface AssetInfo {
  assetType: string;
  /** The instrument's identifier, shown as its serial number. */
  uniqueId?: string;
  manufacturer?: string;
  model?: string;
  serialNo?: string;
  swVersion?: string;
  techId?: string;
  calibrationDate?: string;
  modulesInfo?: readonly object[];
  swOptions?: readonly unknown[];
  hwOptions?: readonly unknown[];
  instrumentRemote?: object;
}

/** What every test has, whatever it measured. */
export interface TestRecord<Type extends string, Data, Configuration> {
  type: Type;
  /** The test's name as the instrument gave it; "loss profile" marks a hollow-core loss profile. */
  label: string;
  schemaVersion?: string;
  /** The result's file name as the instrument recorded it. */
  description?: string;
  assetInfo?: Partial<AssetInfo>;
  configuration?: Configuration;
  testLocations?: TestLocation[];
  site?: string;
  results: {
    /** "pass", "fail" or "none", in any letter case. */
    status: string;
    /** As the instrument wrote it. */
    testTime: string;
    comment?: string;
    data: Data;
  };
}

export interface TestLocation {
  label?: string;
  attributes?: { path?: readonly string[] };
}

/** Identity of the measured fibre. */
export interface Fiber {
  locationA?: string;
  locationB?: string;
  cableId?: string;
  fiberId?: string;
  number?: number | string;
  type?: string;
}

/** A numeric member that holds this was not determined by the instrument. */
export const LINK_LOSS_SENTINEL = -99999;
