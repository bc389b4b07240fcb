const lookUpTranslation = $localize; // under its own name the collector of texts would ask for a literal

/**
 * Texts that the host has too are untranslated: column headers, names of test types, what went wrong there. They are
 * found in the translations by their English words.
 */
export function translate(text: string): string {
  return lookUpTranslation(Object.assign([text], { raw: [text] }));
}
