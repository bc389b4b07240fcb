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

/** The members that tests of all types have. */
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
