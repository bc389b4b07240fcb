/** From end A to end B, from B to A, or both in a loss profile; empty when the document doesn't say. */
export type Direction = 'A->B' | 'B->A' | 'BiDi' | '';

/** Returns a direction in one form, even if stored as "A>B" or "B<-A". "BA_REV" is a reversed trace from B to A. */
export function normalizeDir(stored: string | null | undefined): Direction {
  const text = stored?.trim() ?? '';
  if (text === 'BiDi') return text;
  if (text === 'BA_REV') return 'B->A';
  const [, first, arrow, second] = /^([ab])\s*(->|>|<-|<)\s*([ab])$/i.exec(text) ?? [];
  if (!first || !second || first.toUpperCase() === second.toUpperCase()) return '';
  return (first.toUpperCase() === 'A') === arrow!.includes('>') ? 'A->B' : 'B->A';
}

const directionPattern = (from: string, to: string) =>
  new RegExp(`(?<![\\p{L}\\d])${from}\\s*(?:(?:->|2|-?to-?)\\s*${to}(?![\\p{L}\\d])|[-_]\\s*${to}(?!\\p{L}))`, 'iu');
const aToB = directionPattern('a', 'b');
const bToA = directionPattern('b', 'a');

/** Reads the direction from a name such as "Span5_A-B_1550.sor", for documents that don't state it themselves. */
export function inferDirectionFromName(name: string | null | undefined): Direction | undefined {
  if (aToB.test(name ?? '')) return 'A->B';
  return bToA.test(name ?? '') ? 'B->A' : undefined;
}
