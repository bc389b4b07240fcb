/** Returns the first `maxLength` letters of a text. An emoji counts as two, and is never cut in half. */
export const beginningOf = (text: string, maxLength: number): string =>
  text.length > maxLength ? text.slice(0, maxLength).replace(/[\uD800-\uDBFF]$/, '') : text;
