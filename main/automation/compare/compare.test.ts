import assert from 'node:assert/strict';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { compareCsvFiles } from './compare-csv.ts';
import { compareLines, comparePdfFiles, keptLines } from './compare-pdf.ts';

test('cells of CSV files are compared as numbers or as texts', async (t) => {
  const folder = mkdtempSync(join(tmpdir(), 'compare-'));
  t.after(() => rmSync(folder, { recursive: true }));
  const file = (name: string, text: string) => {
    writeFileSync(join(folder, name), text);
    return join(folder, name);
  };
  const compare = async (actual: string, reference: string, ignore?: string[]) => {
    const { mismatches } = await compareCsvFiles(file('a', actual), file('b', reference), undefined, ignore);
    return mismatches.map(({ row, column, delta }) => [row, column, delta !== undefined]);
  };
  assert.deepEqual(await compare('a,b\n1,0.5 dB\n', 'b,a\n\n0.5 km,1.001\n'), []);
  assert.deepEqual(await compare('a,b\n1,PASS\n', 'a,b\n1.002,pass\n'), [
    [1, 'a', true],
    [1, 'b', false],
  ]);
  assert.deepEqual(await compare('a\n\n1\n', 'a\n1\n2\n'), [[-1, '__rowCount__', false]]);
  assert.deepEqual(await compare('name,Date\ndate,1\nx,2\n', 'name,Date\nDATE,3\nx,4\n', ['DATE']), []);
});

test('lines that differ are listed side by side', () => {
  const cases = [
    ['AXC', 'AYC', 3, ['2 X Y']],
    ['AXxC', 'AYyC', 5, ['2 X ', '3 x Y', '4  y']],
    ['AB', 'BA', 3, ['1 A ', '3  A']],
    ['ABC', 'AC', 3, ['2 B ']],
    ['', 'AB', 2, ['1  A', '2  B']],
    ['', '', 0, []],
  ] as const;
  for (const [actual, reference, total, expected] of cases) {
    const { summary, mismatches } = compareLines([...actual], [...reference]);
    assert.equal(summary.totalLines, total, `${actual} ${reference}`);
    assert.deepEqual(
      mismatches.map((each) => `${each.lineNumber} ${each.actual} ${each.reference}`),
      expected,
    );
  }
});

test('masks are applied before lines are left out', () => {
  const text = ' Printed 2024-05-01 \r\n\nLoss 3 dB\nPage 1';
  assert.deepEqual(keptLines(text, [/\d{4}-\d\d-\d\d/g], [/^Page/]), ['Printed [MASKED]', 'Loss 3 dB']);
  assert.deepEqual(keptLines(text, [/\d{4}-\d\d-\d\d/g], [/MASKED/, /^Page/]), ['Loss 3 dB']);
});

test('a file that is no PDF is refused', async () => {
  await assert.rejects(comparePdfFiles(import.meta.filename, import.meta.filename), /PDF/);
});
