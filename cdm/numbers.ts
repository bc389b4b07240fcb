/** Moves the decimal point in the shortest text of a number. This is exact, multiplying is not. */
function movePoint(value: number, places: number): number {
  const [digits, exponent = '0'] = String(value).split('e');
  return Number(`${digits}e${Number(exponent) + places}`);
}

/** Rounds a number by its decimal text, and halves away from zero: 1.005 becomes 1.01. */
export function roundNumber(value: number, decimals: number): number {
  const rounded = movePoint(Math.round(movePoint(Math.abs(value), decimals)), -decimals);
  return value < 0 ? -rounded : rounded;
}

/** Formats a measured value with exactly `decimals` digits after the point, without grouping. */
export function formatNumber(value: unknown, decimals = 2, fallback = ''): string {
  if (value === undefined || value === null || value === '') return fallback;
  const number = Number(value);
  if (!Number.isFinite(number)) return fallback;
  return (roundNumber(number, decimals) || 0).toFixed(decimals); // "|| 0" drops the sign of -0
}
