/** How a field writes a value; numbers have the user's decimal sign. */
export const textOf = (value: unknown, decimalSign: string): string =>
  typeof value === 'number' ? String(value).replace('.', decimalSign) : String(value ?? '');

/** The value that a text means. A number begins it, or there is none; an empty text is no value. */
export function valueOf(text: string, isNumber: boolean, decimalSign: string): unknown {
  if (!isNumber) return text || undefined;
  const number = Number.parseFloat(text.replace(decimalSign, '.'));
  return Number.isNaN(number) ? undefined : number;
}
