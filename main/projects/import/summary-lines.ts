import type { ImportSummary } from '#bridge/db';

/** Returns the lines for the log about an import. They say which files failed, and why. */
export function summaryLines({ total, progress, succeeded, duplicates, cdmErrors, status }: ImportSummary): string[] {
  const failures = status.filter(({ reason }) => reason !== undefined);
  return [
    '='.repeat(70),
    '[IMPORT SUMMARY] Bulk File Import Operation Complete',
    `Files processed: ${progress}`,
    `Imported: ${succeeded}`,
    `Duplicates skipped: ${duplicates}`,
    `CDM validation errors: ${cdmErrors}`,
    `Save/import failures: ${total - succeeded - duplicates - cdmErrors}`,
    ...(failures.length ? [`[IMPORT FAILURES] ${failures.length} file(s) failed:`] : []),
    ...failures.map((failure, index) => `${index + 1}. ${failure.name}: ${reasonOf(failure)}`),
    ...(total && !succeeded
      ? ['[IMPORT CRITICAL] ALL IMPORT OPERATIONS FAILED! Check locked files, permissions, missing data, parse errors.']
      : []),
  ];
}

function reasonOf({ message, details }: ImportSummary['status'][number]): string {
  if (details === undefined) return message;
  const text = typeof details === 'string' ? details : details.map((e) => `${e.property} ${e.message}`).join('; ');
  return `${message} — ${text}`;
}
