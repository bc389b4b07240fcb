/**
 * Texts that the host knows too stand untranslated in `#cdm`: column headers, names of test types. They are found in
 * the translations by their English words.
 */
export function translate(text: string): string {
  return $localize(Object.assign([text], { raw: [text] }));
}
