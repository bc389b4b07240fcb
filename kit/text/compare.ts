// Without `caseInsensitive` texts are compared exactly. With it, letters are equal if only case or accents differ.

type Text = string | null | undefined;

const areTexts = (...values: Text[]) => values.every((value) => typeof value === 'string');

const collators = new Map<string | undefined, Intl.Collator>();
function collator(locale?: string): Intl.Collator {
  const known = collators.get(locale) ?? new Intl.Collator(locale, { sensitivity: 'base' });
  collators.set(locale, known);
  return known;
}

/** Sorts numbers in texts by their value, "F2" before "F10", and ignores case. */
export const naturalOrder = (locale: string) =>
  new Intl.Collator(locale, { numeric: true, sensitivity: 'base' }).compare;

/** Returns a negative number, 0 or a positive number, for sorting. */
export function stringCompare(a: Text, b: Text, caseInsensitive = false, locale?: string): number {
  if (caseInsensitive && areTexts(a, b)) return collator(locale).compare(a!, b!);
  if (a === b) return 0;
  return String(a) < String(b) ? -1 : 1;
}

export const stringEquals = (a: Text, b: Text, caseInsensitive = false, locale?: string): boolean =>
  caseInsensitive ? stringCompare(a, b, true, locale) === 0 : a === b;

const matchesAt = (text: string, search: string, index: number, locale?: string) =>
  index >= 0 && collator(locale).compare(text.slice(index, index + search.length), search) === 0;

/** Returns the first index of `search`, or -1. */
export function stringIndexOf(text: Text, search: Text, caseInsensitive = false, locale?: string): number {
  if (!areTexts(text, search)) return -1;
  if (!caseInsensitive) return text!.indexOf(search!);
  for (let index = 0; index + search!.length <= text!.length; index++)
    if (matchesAt(text!, search!, index, locale)) return index;
  return -1;
}

export const stringContains = (text: Text, search: Text, caseInsensitive = false, locale?: string): boolean =>
  stringIndexOf(text, search, caseInsensitive, locale) !== -1;

export function stringStartsWith(text: Text, search: Text, caseInsensitive = false, locale?: string): boolean {
  if (!areTexts(text, search)) return false;
  return caseInsensitive ? matchesAt(text!, search!, 0, locale) : text!.startsWith(search!);
}

export function stringEndsWith(text: Text, search: Text, caseInsensitive = false, locale?: string): boolean {
  if (!areTexts(text, search)) return false;
  return caseInsensitive ? matchesAt(text!, search!, text!.length - search!.length, locale) : text!.endsWith(search!);
}
