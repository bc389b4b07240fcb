import type { INumberFilterParams } from 'ag-grid-community';
import { decimalSign } from '#kit/text/measured-text';

/** Lets users type numbers as in their language: "0,35" in German. */
export function numberFilter(locale: string): INumberFilterParams {
  const sign = decimalSign(locale);
  return {
    allowedCharPattern: '\\d\\-.,',
    inRangeInclusive: true,
    numberFormatter: (value) => value?.toString().replace('.', sign) ?? null,
    numberParser(text) {
      const plain = sign === ',' ? text?.replace(',', '.') : text?.replaceAll(',', '');
      return plain?.trim() && !Number.isNaN(Number(plain)) ? Number(plain) : null;
    },
  };
}
