const languageOf = (id: string) => id.toLowerCase().split('-')[0];

/** Returns the first wanted id that is supported, or else a supported id of the same language as a wanted one. */
export function matchSupportedLocaleId<Id extends string>(
  wanted: readonly string[],
  supported: readonly Id[],
): Id | undefined {
  const sameId = (id: string) => supported.find((other) => other.toLowerCase() === id.toLowerCase());
  const sameLanguage = (id: string) => supported.find((other) => languageOf(other) === languageOf(id));
  for (const findMatch of [sameId, sameLanguage])
    for (const id of wanted) {
      const found = findMatch(id);
      if (found) return found;
    }
  return undefined;
}
