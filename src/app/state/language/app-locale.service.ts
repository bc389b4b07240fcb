import { formatDate } from '@angular/common';
import { inject, InjectionToken, LOCALE_ID } from '@angular/core';

/** How the user's locale speaks of dates. */
export function describeLocale(localeId: string) {
  const write = (format: string) => (date: Date) => formatDate(date, format, localeId);
  const hours = [new Date(2024, 0, 1, 1), new Date(2024, 0, 1, 13)];
  return {
    localeId,
    /** Sunday first: 9 June 2024 was one. */
    dayOfWeekNames: Array.from({ length: 7 }, (_, day) => new Date(2024, 5, 9 + day)).map(write('EEEE')),
    monthNames: Array.from({ length: 12 }, (_, month) => new Date(2024, month, 1)).map(write('LLLL')),
    is24Hour: hours.map(write('shortTime'))[1]!.startsWith('13'),
    amPm: hours.map(write('a')),
  };
}

export const AppLocaleService = new InjectionToken('AppLocaleService', {
  factory: () => ({ ...describeLocale(inject(LOCALE_ID)), translationLocaleId: document.documentElement.lang }),
});
