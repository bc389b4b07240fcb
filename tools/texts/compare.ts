/** A text in a translation file. `source` is there to help the translator. */
export interface Translation {
  term: string;
  source: string;
  definition: string;
}

const placeholders = (text: string) => new Set(text.match(/\{\$[^}]+\}/g));

/**
 * Returns whether a text has a translation with the same placeholders. An unknown one would break the screen that shows
 * the text, and a missing one would lose a value.
 */
export function isTranslated({ source, definition }: Translation): boolean {
  const wanted = placeholders(source);
  const used = placeholders(definition);
  return definition !== '' && wanted.size === used.size && [...used].every((name) => wanted.has(name));
}

/**
 * Returns the new contents of a translation file: all texts of the program, with the translations that the file has.
 */
export function bringUpToDate(texts: ReadonlyMap<string, string>, file: readonly Translation[]): Translation[] {
  const known = new Map(file.map(({ term, definition }) => [term, definition]));
  return [...texts]
    .map(([term, source]) => ({ term, source, definition: known.get(term) ?? '' }))
    .sort((one, other) => compareTexts(one.source, other.source));
}

function compareTexts(one: string, other: string): number {
  if (one === other) return 0;
  return one < other ? -1 : 1;
}
