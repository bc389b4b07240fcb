/** A date, milliseconds since 1970, or a text in ISO 8601. */
export type DateInput = Date | number | string | null | undefined;

/** Returns a new `Date`, or undefined for 0 and what isn't a date. A text without a time means local midnight. */
export function readDate(input: DateInput): Date | undefined {
  if (!input) return undefined;
  const date = new Date(typeof input === 'string' ? withTime(input.toUpperCase()) : input);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

const withTime = (text: string) => (text.includes('T') ? text : `${text}T00:00`);
