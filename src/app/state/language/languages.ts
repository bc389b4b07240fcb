/** The languages in which the screens are offered; English is that of the source. */
export const LANGUAGE_TRANSLATION_LOCALES: readonly string[] = ['en', 'fr', 'de', 'es'];

/** How dates and numbers are written: each loads only when it is chosen. */
export const localeFormats: Readonly<Record<string, () => Promise<{ default: unknown }>>> = {
  de: () => import('@angular/common/locales/de'),
  es: () => import('@angular/common/locales/es'),
  fr: () => import('@angular/common/locales/fr'),
  it: () => import('@angular/common/locales/it'),
  'zh-Hant': () => import('@angular/common/locales/zh-Hant'),
};

const languageOf = (id: string) => id.toLowerCase().split('-')[0];

/** The supported id for the first wanted one that has any: an equal id is better than one of the same language. */
export function matchSupportedLocaleId(wanted: readonly string[], supported: readonly string[]): string | undefined {
  const equal = (id: string) => supported.find((other) => other.toLowerCase() === id.toLowerCase());
  const alike = (id: string) => supported.find((other) => languageOf(other) === languageOf(id));
  for (const match of [equal, alike])
    for (const id of wanted) {
      const found = match(id);
      if (found) return found;
    }
  return undefined;
}
