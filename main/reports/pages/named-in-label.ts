import { fact, type Fact } from './page-parts.ts';

/** A cable or a fibre as the instrument has stored it: the result's label often names it too. */
export const nameFact = (label: string, name: unknown): Fact => ({ ...fact(label, name), isName: true });

/**
 * Whether a result still is what its instrument has named, once the user has given it another label: it names the cable
 * or fibre as often as the first label did. "Duct 1 F2" no longer names the fibre 1 of "Duct 1 F1".
 */
export function isNamedIn(label: string, firstLabel: string, { text }: Fact): boolean {
  if (label === firstLabel || text === '--') return true;
  const timesIn = (someLabel: string) => comparable(someLabel).split(comparable(text)).length - 1;
  return timesIn(label) >= Math.max(1, timesIn(firstLabel));
}

/** "C-204 F08" and "c204 f8" are the same name, "F1" is not in "F12". */
const comparable = (name: string) =>
  (name.toLowerCase().match(/\p{L}+|\d+/gu) ?? []).map((word) => `<${word.replace(/^0+(?=\d)/, '')}>`).join('');
