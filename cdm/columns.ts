/** How a column shows its values. */
export type ColumnType =
  'number' | 'status' | 'length' | 'hexString' | 'toUpperString' | 'ISOdateTime' | 'datetime' | 'string';

/** One column of the results grid; `name` is the row's field and never changes. */
export interface ColumnDefinition {
  name: string;
  header: string;
  enabled: boolean;
  type?: ColumnType;
  decimals?: number;
  zeroAsDash?: boolean;
  headerName?: string;
  category?: string;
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
  /** Label of the first test. */
  Test: string;
  /** Test-type key. */
  TestId: string;
  Timestamp: string;
  [column: string]: unknown;
}
