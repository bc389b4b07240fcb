import { readFile } from 'node:fs/promises';
import { parse } from 'csv-parse/sync';

export interface CsvFieldMismatch {
  /** Counted from 1, without the header; -1 when the files have different numbers of rows. */
  row: number;
  column: string;
  actual: string;
  reference: string;
  /** Only between numbers. */
  delta?: number;
}
export interface CsvDiffResult {
  match: boolean;
  summary: { totalFields: number; mismatches: number };
  mismatches: CsvFieldMismatch[];
}

/** Compares cell by cell under the names of the produced file; `ignore` names columns, and rows by their first cell. */
export async function compareCsvFiles(
  actualPath: string,
  referencePath: string,
  tolerance = 0.001,
  ignore: readonly string[] = [],
): Promise<CsvDiffResult> {
  const [actual, reference] = (
    await Promise.all([actualPath, referencePath].map((path) => readFile(path, 'utf8')))
  ).map(readTable) as [Table, Table];
  if (actual.rows.length !== reference.rows.length) {
    const [produced, expected] = [actual, reference].map(({ rows }) => String(rows.length)) as [string, string];
    return result(0, [{ row: -1, column: '__rowCount__', actual: produced, reference: expected }]);
  }

  const ignored = new Set(ignore.map((name) => name.toLowerCase()));
  const columns = actual.names.filter((name) => !ignored.has(name.toLowerCase()));
  const [labels = ''] = actual.names;
  const mismatches: CsvFieldMismatch[] = [];
  let totalFields = 0;
  actual.rows.forEach((cells, place) => {
    const label = cellOf(cells, labels);
    if (label && ignored.has(label.toLowerCase())) return;
    for (const column of columns) {
      totalFields++;
      const difference = compareCells(cellOf(cells, column), cellOf(reference.rows[place]!, column), tolerance);
      if (difference) mismatches.push({ row: place + 1, column, ...difference });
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
  return { names, rows: rows.map((cells) => new Map(names.map((name, place) => [name, cells[place] ?? '']))) };
}

const cellOf = (cells: ReadonlyMap<string, string>, column: string) => (cells.get(column) ?? '').trim();

/** A unit after a number doesn't count. */
function compareCells(actual: string, reference: string, tolerance: number) {
  const [produced, expected] = [Number.parseFloat(actual), Number.parseFloat(reference)];
  if (Number.isNaN(produced) || Number.isNaN(expected)) return actual === reference ? undefined : { actual, reference };
  const delta = Math.abs(produced - expected);
  return delta > tolerance ? { actual, reference, delta } : undefined;
}

const result = (totalFields: number, mismatches: CsvFieldMismatch[]): CsvDiffResult => ({
  match: !mismatches.length,
  summary: { totalFields, mismatches: mismatches.length },
  mismatches,
});
