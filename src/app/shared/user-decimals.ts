import { inject, LOCALE_ID } from '@angular/core';
import { withDecimalSign } from '#readings/number-text';

/** Puts the user's decimal sign into the text of a number. Call it where `inject` works. */
export function userDecimals() {
  const locale = inject(LOCALE_ID);
  return (text: string) => withDecimalSign(text, locale);
}
