export interface LineStep {
  kind: 'equal' | 'insert' | 'delete';
  line: string;
}

/**
 * The way from the reference's lines to the produced ones along their longest common subsequence; a replaced line is a
 * delete before an insert. Only single rows of the table of lengths are held: those below a row are worked out again
 * from the middle one, so that long reports need little memory.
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

  /** Steps from `column` in row `to` up to row `from`, whose lengths are `above`; answers the column reached there. */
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
