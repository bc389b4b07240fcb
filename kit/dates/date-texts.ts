import { readDate, type DateInput } from './read-date.ts';

const twoDigits = (value: number) => String(value).padStart(2, '0');
const dayText = (date: Date) => `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
const timeParts = (date: Date) => [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits);

/** The local day as 2024-03-10; with `includeTime` that day at UTC midnight in full. */
export function dateString(input: DateInput, includeTime = false): string | undefined {
  const date = readDate(input);
  return date && dayText(date) + (includeTime ? 'T00:00:00.000Z' : '');
}

/** Local date and time as 20240310090507. */
export function dateTimeString(input: DateInput): string | undefined {
  const date = readDate(input);
  return date && dayText(date).replaceAll('-', '') + timeParts(date).join('');
}

/** In UTC with milliseconds; with `showOffset` local time to the second and how far it is from UTC. */
export function toISOString(input: DateInput, showOffset = false): string | undefined {
  const date = readDate(input);
  if (!date || !showOffset) return date?.toISOString();
  const offset = -date.getTimezoneOffset();
  const [hours, minutes] = [Math.floor(Math.abs(offset) / 60), Math.abs(offset) % 60].map(twoDigits);
  return `${dayText(date)}T${timeParts(date).join(':')}${offset < 0 ? '-' : '+'}${hours}:${minutes}`;
}

/** The digits as they are written, whatever zone they were written for, with the local offset. */
export const asLocalDateTimeString = (input: DateInput): string | undefined =>
  toISOString(typeof input === 'string' ? input.replace(/(?:Z|[+-]\d\d:\d\d)$/, '') : input, true);

export const asLocalDateString = (input: DateInput): string | undefined => asLocalDateTimeString(input)?.split('T')[0];

/** UTC midnight of the day that the text begins with, in milliseconds since 1970. */
export const isoDateAsTimestamp = (text: string | null | undefined): number | undefined =>
  text ? Date.parse(`${text.split('T')[0]}T00:00:00Z`) || undefined : undefined;
