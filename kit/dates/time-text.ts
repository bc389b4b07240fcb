import { readDate } from './read-date.ts';

const formats = new Map<string, Intl.DateTimeFormat>(); // each takes longer to make than a thousand texts

function format(date: Date, locale: string, options: Intl.DateTimeFormatOptions): string {
  const key = `${locale} ${Object.keys(options)}`;
  const dateFormat = formats.get(key) ?? new Intl.DateTimeFormat(locale, options);
  formats.set(key, dateFormat);
  return dateFormat.format(date).replace(/\s(?=\D+$)/, '\u00a0'); // AM and PM never stand alone in a line
}
const day: Intl.DateTimeFormatOptions = { year: 'numeric', month: 'numeric', day: 'numeric' };
const clock: Intl.DateTimeFormatOptions = { timeStyle: 'medium' }; // 07:50 by the 24-hour clock

/** Short date and full time in the computer's time zone, for tables; nothing for what is no date. */
export function timeText(value: unknown, locale: string): string {
  const time = typeof value === 'string' || typeof value === 'number' ? new Date(value) : undefined;
  if (!time || !value || Number.isNaN(time.getTime())) return '';
  return `${format(time, locale, { dateStyle: 'short' })}, ${format(time, locale, clock)}`;
}

/**
 * When something was measured, in the computer's time zone. A date without a time is that day everywhere; a text that is
 * no date stays as it stands.
 */
export function exactTimeText(time: string | undefined, locale: string): string {
  if (!time || Number.isNaN(Date.parse(time))) return time ?? '';
  if (/^\d{4}-\d\d-\d\d$/.test(time)) return format(readDate(time)!, locale, day);
  const date = new Date(time);
  return `${format(date, locale, day)}, ${format(date, locale, clock)}`;
}
