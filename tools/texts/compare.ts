/** One text in a translation file. `source` is there for the translator. */
export interface Translation {
  term: string;
  source: string;
  definition: string;
}

const placeholders = (text: string) => new Set(text.match(/\{\$[^}]+\}/g));

/** An unknown placeholder would break the screen that shows the text; a missing one loses a value. */
export function isTranslated({ source, definition }: Translation): boolean {
  const wanted = placeholders(source);
  const used = placeholders(definition);
  return definition !== '' && wanted.size === used.size && [...used].every((name) => wanted.has(name));
}

/** The file as it should be: every text of today, the translations it has, nothing that is gone. */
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
