import { formatDate } from '@angular/common';
import { inject, InjectionToken, LOCALE_ID } from '@angular/core';

/** Returns the names of days and months in a locale, and how it writes the time of day. */
export function describeLocale(localeId: string) {
  const formatAll = (dates: readonly Date[], format: string) => dates.map((date) => formatDate(date, format, localeId));
  const days = Array.from({ length: 7 }, (_, day) => new Date(2024, 5, 9 + day)); // begins with a Sunday
  const months = Array.from({ length: 12 }, (_, month) => new Date(2024, month, 1));
  const hours = [new Date(2024, 0, 1, 1), new Date(2024, 0, 1, 13)];
  return {
    localeId,
    dayOfWeekNames: formatAll(days, 'EEEE'),
    monthNames: formatAll(months, 'LLLL'),
    is24Hour: formatAll(hours, 'shortTime')[1]!.startsWith('13'),
    amPm: formatAll(hours, 'a'),
  };
}

export const AppLocaleService = new InjectionToken('AppLocaleService', {
  factory: () => ({ ...describeLocale(inject(LOCALE_ID)), translationLocaleId: document.documentElement.lang }),
});
