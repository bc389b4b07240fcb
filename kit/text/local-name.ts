/** Returns the name of a language or country in the user's language. For English that is the name in `english`. */
export function localName(type: 'language' | 'region', code: string, english: string, locale: string): string {
  if (locale.startsWith('en')) return english;
  const name = new Intl.DisplayNames([locale], { type }).of(code) ?? english;
  // French writes "allemand", but here the name begins a line
  return name.charAt(0).toLocaleUpperCase(locale) + name.slice(1);
}
