import { readDate, type DateInput } from './read-date.ts';

/** Returns how many minutes local time is ahead of UTC on a date: 60 for Central European winter time. */
export function getLocalTimezoneOffsetMinutes(input: DateInput = new Date()): number | undefined {
  const date = readDate(input);
  return date && -date.getTimezoneOffset();
}

const shift = (input: DateInput, direction: 1 | -1, offsetMinutes: number | null | undefined) => {
  const date = readDate(input);
  if (!date) return undefined;
  const minutes = offsetMinutes ?? -date.getTimezoneOffset();
  return new Date(date.getTime() + direction * minutes * 60_000);
};

/** Returns a date whose local fields are the UTC fields of the input. */
export const utcAsLocalTime = (input: DateInput, tzOffsetMinutes?: number | null) => shift(input, -1, tzOffsetMinutes);

/** Returns a date whose UTC fields are the local fields of the input. */
export const localAsUtcTime = (input: DateInput, tzOffsetMinutes?: number | null) => shift(input, 1, tzOffsetMinutes);
