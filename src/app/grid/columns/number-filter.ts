import type { INumberFilterParams } from 'ag-grid-community';

/** Takes numbers as the user's language writes them: "0,35" in German. */
export function numberFilter(locale: string): INumberFilterParams {
  const decimalSign = (0.5).toLocaleString(locale).charAt(1);
  return {
    allowedCharPattern: '\\d\\-.,',
    numberFormatter: (value) => value?.toString().replace('.', decimalSign) ?? null,
    numberParser(text) {
      const plain = decimalSign === ',' ? text?.replace(',', '.') : text?.replaceAll(',', '');
      return plain?.trim() && !Number.isNaN(Number(plain)) ? Number(plain) : null;
    },
  };
}
