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
