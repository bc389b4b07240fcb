/** Returns at most so many letters of a text. An emoji takes two: it stays whole or goes. */
export const beginningOf = (text: string, maxLength: number): string =>
  text.length > maxLength ? text.slice(0, maxLength).replace(/[\uD800-\uDBFF]$/, '') : text;
