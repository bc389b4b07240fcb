export interface LineStep {
  kind: 'equal' | 'insert' | 'delete';
  line: string;
}

/**
 * Returns the steps that turn the produced lines into those of the reference, along their longest common subsequence. A
 * replaced line is a `delete` before an `insert`. To save memory with long reports, it keeps only a few rows of the
 * table of lengths, and computes the others again from the middle one.
 */
export function lineSteps(produced: readonly string[], reference: readonly string[]): LineStep[] {
  const steps: LineStep[] = []; // from the last line to the first
  const insert = (column: number) => steps.push({ kind: 'insert', line: reference[column - 1]! });

  function nextRow(above: Uint32Array, line: string): Uint32Array {
    const row = new Uint32Array(above.length);
    for (let column = 1; column < row.length; column++) {
      row[column] =
        line === reference[column - 1] ? above[column - 1]! + 1 : Math.max(above[column]!, row[column - 1]!);
    }
    return row;
  }

  /**
   * Adds the steps from `column` in row `to` up to row `from`, whose lengths are `above`. Returns the column that it
   * reaches there.
   */
  function walk(above: Uint32Array, from: number, to: number, column: number): number {
    if (to - from > 1) {
      const middle = (from + to) >> 1;
      let row = above.subarray(0, column + 1);
      for (let line = from; line < middle; line++) row = nextRow(row, produced[line]!);
      return walk(above, from, middle, walk(row, middle, to, column));
    }
    const line = produced[from]!;
    const row = nextRow(above, line);
    for (; column > 0 && line !== reference[column - 1] && row[column - 1]! >= above[column]!; column--) insert(column);
    const isEqual = column > 0 && line === reference[column - 1];
    steps.push({ kind: isEqual ? 'equal' : 'delete', line });
    return isEqual ? column - 1 : column;
  }

  let column = reference.length;
  if (produced.length) column = walk(new Uint32Array(column + 1), 0, produced.length, column);
  for (; column > 0; column--) insert(column);
  return steps.reverse();
}
