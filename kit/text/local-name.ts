/** What a language or country is called in the user's language; in English it keeps the name that is given. */
export function localName(type: 'language' | 'region', code: string, english: string, locale: string): string {
  if (locale.startsWith('en')) return english;
  const name = new Intl.DisplayNames([locale], { type }).of(code) ?? english;
  return name.charAt(0).toLocaleUpperCase(locale) + name.slice(1); // "allemand" begins a line here
}
