import { toISOString } from '#kit/dates/date-texts';

/** Returns the local time as instruments read it, with its offset from UTC: 2024-03-05T14:07:09+01:00. */
export const localTime = (date = new Date()): string => String(toISOString(date, true)).replace('+00:00', 'Z');
