import { toISOString } from '#kit/dates/date-texts';

/** As instruments read it: local, to the second, with its distance from UTC, as in 2024-03-05T14:07:09+01:00. */
export const localTime = (date = new Date()): string => String(toISOString(date, true)).replace('+00:00', 'Z');
