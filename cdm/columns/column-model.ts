/** How a column shows its values. */
export type ColumnType =
  'number' | 'status' | 'length' | 'hexString' | 'toUpperString' | 'ISOdateTime' | 'datetime' | 'string';

/** One column of the results grid. Projects store the user's choices by `name`, so never change a name. */
export interface ColumnDefinition {
  /** The field of the row. Lengths are in metres if its name ends in "M", otherwise in kilometres. */
  name: string;
  /** The heading in English, with the unit. Lengths have none here, because each project has its own unit for them. */
  header: string;
  /** Shown until the user hides it. */
  enabled: boolean;
  type?: ColumnType;
  /** Digits after the point; 2 when absent. */
  decimals?: number;
  /** Whether 0 and -99999 are shown as missing, because they mean that the instrument found no value. */
  zeroAsDash?: boolean;
  headerName?: string;
  /** Where the column is in the model, such as "OTDR.measurements". */
  category?: string;
  /** Path of the value in a result document. Alternatives are separated by "||". */
  cdmPath?: string;
  /** Name of the function that `applyColumnTransform` applies to the value. */
  transform?: string;
}

/** The columns of one test type, or those that every result has. */
export interface ColumnGroup {
  name: string;
  enabled: boolean;
  common?: readonly ColumnDefinition[];
  measurements?: readonly ColumnDefinition[];
  configuration?: readonly ColumnDefinition[];
}

/** The groups by test type, and "Common" for all results, in the order of the grid. */
export type ColumnModel = Readonly<Record<string, ColumnGroup>>;

/** A row of the results grid: the common columns, and the measurement columns once they are loaded. */
export interface ResultsGridRow {
  id: string;
  rev: string;
  /** Name of the file that the result came from, or under which it was stored. */
  filename?: string;
  /** Label of the first test. */
  Test: string;
  /** Key of the test type, such as "OTDR". */
  TestId: string;
  Timestamp: string;
  Location: string;
  Status: string;
  Limit: string;
  device?: string;
  serialNo?: string;
  site: string;
  technician: string;
  workOrderId: string;
  /** Metres. */
  lengthM?: number;
  /** Whether the user has changed the events or the settings of the result. */
  corrected?: boolean;
  /** Whether the measurement columns are still to be loaded. */
  _lazyLoadEnabled?: boolean;
  _testType?: string;
  /** The readings of a power meter result, one for each wavelength. */
  _measuredResults?: readonly unknown[];
  [column: string]: unknown;
}
