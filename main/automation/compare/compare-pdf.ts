import { lineSteps } from './line-steps.ts';
import { readPdfText } from './read-pdf-text.ts';

export interface PdfLineMismatch {
  /** Counted from 1. Lines that only one of the files has are counted too. */
  lineNumber: number;
  actual: string;
  reference: string;
}
export interface PdfDiffResult {
  match: boolean;
  summary: { totalLines: number; mismatches: number };
  mismatches: PdfLineMismatch[];
}

/**
 * Compares the texts of two PDF files. Text that matches a mask can differ; lines that match a line pattern are left
 * out.
 */
export async function comparePdfFiles(
  actualPath: string,
  referencePath: string,
  masks: readonly string[] = [],
  linePatterns: readonly string[] = [],
): Promise<PdfDiffResult> {
  const maskers = masks.map((pattern) => new RegExp(pattern, 'g'));
  const omittedLines = linePatterns.map((pattern) => new RegExp(pattern));
  const linesOf = async (path: string) => keptLines(await readPdfText(path), maskers, omittedLines);
  const [actual, reference] = await Promise.all([linesOf(actualPath), linesOf(referencePath)]);
  return compareLines(actual, reference);
}

export const keptLines = (text: string, masks: readonly RegExp[], omittedLines: readonly RegExp[]): string[] =>
  text
    .split('\n')
    .map((line) => masks.reduce((masked, pattern) => masked.replace(pattern, '[MASKED]'), line.trim()))
    .filter((line) => line && !omittedLines.some((pattern) => pattern.test(line)));

export function compareLines(actual: readonly string[], reference: readonly string[]): PdfDiffResult {
  const steps = lineSteps(actual, reference);
  const mismatches: PdfLineMismatch[] = [];
  let lineNumber = 0;
  for (let index = 0; index < steps.length; index++) {
    const { kind, line } = steps[index]!;
    lineNumber++;
    if (kind === 'insert') mismatches.push({ lineNumber, actual: '', reference: line });
    if (kind !== 'delete') continue;
    const next = steps[index + 1];
    const isReplaced = next?.kind === 'insert';
    mismatches.push({ lineNumber, actual: line, reference: isReplaced ? next.line : '' });
    if (isReplaced) index++;
  }
  return {
    match: !mismatches.length,
    summary: { totalLines: lineNumber, mismatches: mismatches.length },
    mismatches,
  };
}
