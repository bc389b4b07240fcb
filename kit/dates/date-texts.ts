import { readDate, type DateInput } from './read-date.ts';

const twoDigits = (value: number) => String(value).padStart(2, '0');
const dayText = (date: Date) => `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
const timeParts = (date: Date) => [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits);

/** Returns the local day as 2024-03-10. `includeTime` adds the time of midnight in UTC. */
export function dateString(input: DateInput, includeTime = false): string | undefined {
  const date = readDate(input);
  return date && dayText(date) + (includeTime ? 'T00:00:00.000Z' : '');
}

/** Returns the local date and time as 20240310090507. */
export function dateTimeString(input: DateInput): string | undefined {
  const date = readDate(input);
  return date && dayText(date).replaceAll('-', '') + timeParts(date).join('');
}

/** Returns the time in UTC with milliseconds; with `showOffset` the local time in seconds and its offset from UTC. */
export function toISOString(input: DateInput, showOffset = false): string | undefined {
  const date = readDate(input);
  if (!date || !showOffset) return date?.toISOString();
  const offset = -date.getTimezoneOffset();
  const [hours, minutes] = [Math.floor(Math.abs(offset) / 60), Math.abs(offset) % 60].map(twoDigits);
  return `${dayText(date)}T${timeParts(date).join(':')}${offset < 0 ? '-' : '+'}${hours}:${minutes}`;
}

/** Returns the date and time with its digits unchanged, but with the local offset instead of its own. */
export const asLocalDateTimeString = (input: DateInput): string | undefined =>
  toISOString(typeof input === 'string' ? input.replace(/(?:Z|[+-]\d\d:\d\d)$/, '') : input, true);

export const asLocalDateString = (input: DateInput): string | undefined => asLocalDateTimeString(input)?.split('T')[0];

/** Returns midnight in UTC of the day at the beginning of the text, in milliseconds since 1970. */
export const isoDateAsTimestamp = (text: string | null | undefined): number | undefined =>
  text ? Date.parse(`${text.split('T')[0]}T00:00:00Z`) || undefined : undefined;
