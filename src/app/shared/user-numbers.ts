import { inject, LOCALE_ID } from '@angular/core';
import { numberText, withDecimalSign } from '#readings/number-text';

/** Returns a function that writes numbers for the user: `number(0.321, 2, 'dB')`. Call it where `inject` works. */
export function userNumbers() {
  const locale = inject(LOCALE_ID);
  return function number(value: unknown, decimals?: number, unit?: string): string {
    return numberText(value, decimals, locale, unit);
  };
}

/** Returns a function that puts the user's decimal sign into the text of a number. Call it where `inject` works. */
export function userDecimals() {
  const locale = inject(LOCALE_ID);
  return function withUserSign(text: string): string {
    return withDecimalSign(text, locale);
  };
}
