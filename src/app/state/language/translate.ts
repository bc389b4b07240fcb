/** An alias: the tool that collects texts refuses `$localize` without a literal. */
const lookUpTranslation = $localize;

/**
 * Translates an English text that the host has too, such as a column header, the name of a test type or an error. The
 * English text is the key.
 */
export function translate(text: string): string {
  return lookUpTranslation(Object.assign([text], { raw: [text] }));
}
