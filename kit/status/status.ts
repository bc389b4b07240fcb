/** The ways in which a verdict is drawn. */
export type StatusKind = 'pass' | 'fail' | 'none' | 'marginal';

/**
 * Returns how a verdict is drawn: as a pass unless it is "fail", "low", "none", "ignored" or "marginal". Returns undefined
 * when there is no verdict.
 */
export function statusKind(status: unknown): StatusKind | undefined {
  if (typeof status !== 'string' || !status || status === '--') return undefined;
  const text = status.toLowerCase();
  if (text === 'low') return 'fail';
  if (text === 'ignored') return 'none';
  return text === 'fail' || text === 'none' || text === 'marginal' ? text : 'pass';
}

/** Returns the classes that draw the sign of a verdict before its text (status.scss). */
export const statusClass = (status: unknown) => {
  const kind = statusKind(status);
  return kind ? `kit-status kit-${kind}` : 'kit-missing';
};

/** Returns the word for a verdict in tables and reports: "PASS" for `true` and "pass", undefined for unknown words. */
export function verdictWord(value: unknown): unknown {
  if (typeof value === 'boolean') return value ? 'PASS' : 'FAIL';
  if (typeof value !== 'string') return value;
  const word = value.toUpperCase();
  return ['PASS', 'FAIL', 'NONE', 'OK', 'LOW', 'MARGINAL'].includes(word) ? word : undefined;
}
