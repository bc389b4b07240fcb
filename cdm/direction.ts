/** From end A to end B, back, or both in one loss profile; empty when the document doesn't say. */
export type Direction = 'A->B' | 'B->A' | 'BiDi' | '';

/** One form for all that documents hold: "A>B" and "A<-B" too. "BA_REV" is a trace from B to A, held turned. */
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

/** What a name like "Span5_A-B_1550.sor" says, which counts where the document itself is silent. */
export function inferDirectionFromName(name: string | null | undefined): Direction | undefined {
  if (aToB.test(name ?? '')) return 'A->B';
  return bToA.test(name ?? '') ? 'B->A' : undefined;
}
