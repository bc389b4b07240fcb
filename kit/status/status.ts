/** How loud a verdict is shown. */
export type StatusKind = 'pass' | 'fail' | 'none' | 'marginal';

/** Every text but the four that say otherwise is good news; `undefined` where there is no verdict at all. */
export function statusKind(status: unknown): StatusKind | undefined {
  if (typeof status !== 'string' || !status || status === '--') return undefined;
  const text = status.toLowerCase();
  if (text === 'low') return 'fail';
  return text === 'fail' || text === 'none' || text === 'marginal' ? text : 'pass';
}

/** The classes that draw the sign of a verdict before its text (status.scss). */
export const statusClass = (status: unknown) => {
  const kind = statusKind(status);
  return kind ? `kit-status kit-${kind}` : 'kit-missing';
};

/** What a verdict says: reports and the grid compare these words. */
export function verdictWord(value: unknown): unknown {
  if (typeof value === 'boolean') return value ? 'PASS' : 'FAIL';
  if (typeof value !== 'string') return value;
  const word = value.toUpperCase();
  return ['PASS', 'FAIL', 'NONE', 'OK', 'LOW', 'MARGINAL'].includes(word) ? word : undefined;
}
