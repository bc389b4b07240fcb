import { readFile } from 'node:fs/promises';
import { parse } from 'csv-parse/sync';

export interface CsvFieldMismatch {
  /** Counted from 1, without the header. -1 when the files have different numbers of rows. */
  row: number;
  column: string;
  actual: string;
  reference: string;
  /** Present when both cells are numbers. */
  delta?: number;
}
export interface CsvDiffResult {
  match: boolean;
  summary: { totalFields: number; mismatches: number };
  mismatches: CsvFieldMismatch[];
}

/**
 * Compares two CSV files cell by cell. The columns are those of the actual file. `ignore` leaves out columns by their
 * names, and rows by their first cells.
 */
export async function compareCsvFiles(
  actualPath: string,
  referencePath: string,
  tolerance = 0.001,
  ignore: readonly string[] = [],
): Promise<CsvDiffResult> {
  const [actualText, referenceText] = await Promise.all([
    readFile(actualPath, 'utf8'),
    readFile(referencePath, 'utf8'),
  ]);
  const actual = readTable(actualText);
  const reference = readTable(referenceText);
  if (actual.rows.length !== reference.rows.length) {
    const rowCounts = { actual: String(actual.rows.length), reference: String(reference.rows.length) };
    return result(0, [{ row: -1, column: '__rowCount__', ...rowCounts }]);
  }

  const ignored = new Set(ignore.map((name) => name.toLowerCase()));
  const columns = actual.names.filter((name) => !ignored.has(name.toLowerCase()));
  const [firstColumn = ''] = actual.names;
  const mismatches: CsvFieldMismatch[] = [];
  let totalFields = 0;
  actual.rows.forEach((cells, index) => {
    const label = cellOf(cells, firstColumn);
    if (label && ignored.has(label.toLowerCase())) return;
    for (const column of columns) {
      totalFields++;
      const difference = compareCells(cellOf(cells, column), cellOf(reference.rows[index]!, column), tolerance);
      if (difference) mismatches.push({ row: index + 1, column, ...difference });
    }
  });
  return result(totalFields, mismatches);
}

interface Table {
  names: readonly string[];
  rows: readonly ReadonlyMap<string, string>[];
}

function readTable(text: string): Table {
  const options = { bom: true, relax_column_count: true, relax_quotes: true, skip_empty_lines: true };
  const [names = [], ...rows] = parse(text, options) as string[][];
  return { names, rows: rows.map((cells) => new Map(names.map((name, index) => [name, cells[index] ?? '']))) };
}

const cellOf = (cells: ReadonlyMap<string, string>, column: string) => (cells.get(column) ?? '').trim();

/** Compares two cells, as numbers if both begin with one. Units behind the numbers are ignored. */
function compareCells(actual: string, reference: string, tolerance: number) {
  const actualNumber = Number.parseFloat(actual);
  const referenceNumber = Number.parseFloat(reference);
  if (Number.isNaN(actualNumber) || Number.isNaN(referenceNumber))
    return actual === reference ? undefined : { actual, reference };
  const delta = Math.abs(actualNumber - referenceNumber);
  return delta > tolerance ? { actual, reference, delta } : undefined;
}

const result = (totalFields: number, mismatches: CsvFieldMismatch[]): CsvDiffResult => ({
  match: !mismatches.length,
  summary: { totalFields, mismatches: mismatches.length },
  mismatches,
});
