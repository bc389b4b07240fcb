/** How a column shows its values. */
export type ColumnType =
  'number' | 'status' | 'length' | 'hexString' | 'toUpperString' | 'ISOdateTime' | 'datetime' | 'string';

/** One column of the results grid. Projects keep the user's choices by `name`, so a name never changes. */
export interface ColumnDefinition {
  /** The row's field. Lengths are metres where it ends in "M", else kilometres. */
  name: string;
  /** With the unit; lengths are shown in the project's own, so their header has none. */
  header: string;
  /** Shown until the user hides it. */
  enabled: boolean;
  type?: ColumnType;
  /** Digits after the point; 2 when absent. */
  decimals?: number;
  /** 0 and -99999 mean that the instrument found no value. */
  zeroAsDash?: boolean;
  headerName?: string;
  /** Key of the group and name of the list that hold the column. */
  category?: string;
  /** Where a result document has the value: alternatives are separated by "||". */
  cdmPath?: string;
  /** What `applyColumnTransform` makes of the value found. */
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

/** By "Common" and the test-type keys, in the order of the grid. */
export type ColumnModel = Readonly<Record<string, ColumnGroup>>;

/** A row of the results grid: the common columns, and the measurement columns once they are loaded. */
export interface ResultsGridRow {
  id: string;
  rev: string;
  /** Name of the file that the result came from, or under which it was stored. */
  filename?: string;
  /** Label of the first test. */
  Test: string;
  /** Test-type key. */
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
  /** The user has changed its events or settings. */
  corrected?: boolean;
  /** The measurement columns are still to be loaded. */
  _lazyLoadEnabled?: boolean;
  _testType?: string;
  /** Power meter results: one entry for each wavelength. */
  _measuredResults?: readonly unknown[];
  [column: string]: unknown;
}
