import { formatNumber } from '@angular/common';
import { inject, LOCALE_ID } from '@angular/core';

/** Puts the user's decimal sign into the text of a number. Call it where `inject` works. */
export function userDecimals() {
  const sign = formatNumber(0.5, inject(LOCALE_ID), '1.1').charAt(1);
  return (text: string) => text.replace('.', sign);
}
