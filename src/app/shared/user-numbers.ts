import { inject, LOCALE_ID } from '@angular/core';
import { numberText, withDecimalSign } from '#readings/number-text';

/** Writes numbers as the user's language does: `number(0.321, 2, 'dB')`. Call it where `inject` works. */
export function userNumbers() {
  const locale = inject(LOCALE_ID);
  return (value: unknown, decimals?: number, unit?: string) => numberText(value, decimals, locale, unit);
}

/** Puts the user's decimal sign into the text of a number. Call it where `inject` works. */
export function userDecimals() {
  const locale = inject(LOCALE_ID);
  return (text: string) => withDecimalSign(text, locale);
}
