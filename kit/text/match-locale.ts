const languageOf = (id: string) => id.toLowerCase().split('-')[0];

/** The supported id for the first wanted one that has any: an equal id is better than one of the same language. */
export function matchSupportedLocaleId<Id extends string>(
  wanted: readonly string[],
  supported: readonly Id[],
): Id | undefined {
  const equal = (id: string) => supported.find((other) => other.toLowerCase() === id.toLowerCase());
  const alike = (id: string) => supported.find((other) => languageOf(other) === languageOf(id));
  for (const match of [equal, alike])
    for (const id of wanted) {
      const found = match(id);
      if (found) return found;
    }
  return undefined;
}
