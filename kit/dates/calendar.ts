import { readDate, type DateInput } from './read-date.ts';
import { localAsUtcTime } from './time-zone.ts';

/** `null` and a missing number count as 0. */
type Count = number | null;

const DAY_MS = 86_400_000;

/** Reads a date. `dateOnly` removes the time, and `localAsUtc` reads the local digits as UTC. */
export function toDate(input: DateInput, dateOnly = false, localAsUtc = false): Date | undefined {
  const date = dateOnly ? dateOf(input) : readDate(input);
  return localAsUtc ? localAsUtcTime(date) : date;
}

/** Returns the same time of day on another day, even when the clocks change in between. */
export function addDays(input: DateInput, daysToAdd: Count = 0): Date | undefined {
  const date = readDate(input);
  date?.setDate(date.getDate() + (daysToAdd ?? 0));
  return date;
}

const localMidnight = (input: DateInput, dayOf: (date: Date) => [year: number, month: number, day: number]) => {
  const date = readDate(input);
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

/**
 * Returns the whole days between two dates, never negative. All local days count as 24 hours long, even when the clocks
 * change. With `isUtc` the hours that really passed count.
 */
export function daysBetween(first: DateInput, second: DateInput, isUtc = false): number | undefined {
  const [from, to] = [first, second].map((input) => toDate(input, false, !isUtc));
  return from && to && Math.floor(Math.abs(to.getTime() - from.getTime()) / DAY_MS);
}
