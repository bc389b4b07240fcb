import { readDate } from './read-date.ts';

const formats = new Map<string, Intl.DateTimeFormat>(); // creating one takes longer than formatting a thousand dates

function format(date: Date, locale: string, options: Intl.DateTimeFormatOptions): string {
  const key = `${locale} ${Object.keys(options)}`;
  const dateFormat = formats.get(key) ?? new Intl.DateTimeFormat(locale, options);
  formats.set(key, dateFormat);
  return dateFormat.format(date).replace(/\s(?=\D+$)/, '\u00a0'); // keeps AM or PM on the same line as the time
}
const day: Intl.DateTimeFormatOptions = { year: 'numeric', month: 'numeric', day: 'numeric' };
const clock: Intl.DateTimeFormatOptions = { timeStyle: 'medium' }; // 07:50, not 7:50, in languages with a 24-hour clock

/** Returns the short date and full time in the computer's time zone, for tables, or '' for anything that is no date. */
export function timeText(value: unknown, locale: string): string {
  const time = typeof value === 'string' || typeof value === 'number' ? new Date(value) : undefined;
  if (!time || !value || Number.isNaN(time.getTime())) return '';
  return `${format(time, locale, { dateStyle: 'short' })}, ${format(time, locale, clock)}`;
}

/**
 * Returns the time of a measurement in the computer's time zone. A date without a time is the same day in every zone. A
 * text that is no date is returned as it is.
 */
export function exactTimeText(time: string | undefined, locale: string): string {
  if (!time || Number.isNaN(Date.parse(time))) return time ?? '';
  if (/^\d{4}-\d\d-\d\d$/.test(time)) return format(readDate(time)!, locale, day);
  const date = new Date(time);
  return `${format(date, locale, day)}, ${format(date, locale, clock)}`;
}
