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

/** Returns a verdict as the word that reports and the grid compare. */
export function verdictWord(value: unknown): unknown {
  if (typeof value === 'boolean') return value ? 'PASS' : 'FAIL';
  if (typeof value !== 'string') return value;
  const word = value.toUpperCase();
  return ['PASS', 'FAIL', 'NONE', 'OK', 'LOW', 'MARGINAL'].includes(word) ? word : undefined;
}
