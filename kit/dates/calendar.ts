import { localAsUtcTime } from './time-zone.ts';

/** A date, milliseconds since 1970, or a text in ISO 8601. */
export type DateInput = Date | number | string | null | undefined;
/** Nothing and `null` count as 0. */
type Count = number | null;

const DAY_MS = 86_400_000;

/**
 * Reads a date; a text without a time is local midnight of that day. Nothing for what is no date, which the other
 * functions pass on. `dateOnly` cuts the time off, `localAsUtc` keeps the local digits but counts them as UTC.
 */
export function toDate(input: DateInput, dateOnly = false, localAsUtc = false): Date | undefined {
  if (!input) return undefined;
  const text = typeof input === 'string' ? input.toUpperCase() : undefined;
  const date = new Date(text === undefined ? input : text.includes('T') ? text : `${text}T00:00`);
  if (Number.isNaN(date.getTime())) return undefined;
  const day = dateOnly ? dateOf(date) : date;
  return localAsUtc ? localAsUtcTime(day) : day;
}

/** The same time of day on another calendar day, also where the clocks change between the two. */
export function addDays(input: DateInput, daysToAdd: Count = 0): Date | undefined {
  const date = toDate(input);
  date?.setDate(date.getDate() + (daysToAdd ?? 0));
  return date;
}

const localMidnight = (input: DateInput, dayOf: (date: Date) => [year: number, month: number, day: number]) => {
  const date = toDate(input);
  if (!date) return undefined;
  const midnight = new Date(date);
  midnight.setHours(0, 0, 0, 0);
  midnight.setFullYear(...dayOf(date));
  return midnight;
};

export const dateOf = (input: DateInput, daysToAdd: Count = 0): Date | undefined =>
  localMidnight(input, (date) => [date.getFullYear(), date.getMonth(), date.getDate() + (daysToAdd ?? 0)]);

export const today = (): Date => dateOf(new Date())!;

export const startOfWeek = (input: DateInput, addWeeks: Count = 0, weekStartsMonday = false): Date | undefined =>
  localMidnight(input, (date) => {
    const sinceStart = (date.getDay() + (weekStartsMonday ? 6 : 0)) % 7;
    return [date.getFullYear(), date.getMonth(), date.getDate() - sinceStart + 7 * (addWeeks ?? 0)];
  });

export const startOfMonth = (input: DateInput, addMonths: Count = 0): Date | undefined =>
  localMidnight(input, (date) => [date.getFullYear(), date.getMonth() + (addMonths ?? 0), 1]);

export const startOfYear = (input: DateInput, addYears: Count = 0): Date | undefined =>
  localMidnight(input, (date) => [date.getFullYear() + (addYears ?? 0), 0, 1]);

/** Whole days, never negative. Local days all count 24 hours; with `isUtc` the hours between the two instants decide. */
export function daysBetween(first: DateInput, second: DateInput, isUtc = false): number | undefined {
  const [from, to] = [first, second].map((input) => toDate(input, false, !isUtc));
  return from && to && Math.floor(Math.abs(to.getTime() - from.getTime()) / DAY_MS);
}
