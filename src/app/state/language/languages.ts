/** English is the source's; for the others `npm run texts -- --write` makes the files with their texts. */
export const languageNames = { en: 'English', fr: 'French', de: 'German', es: 'Spanish' };
export type Translated = Exclude<keyof typeof languageNames, 'en'>;

/** In which the screens are offered. */
export const LANGUAGE_TRANSLATION_LOCALES = Object.keys(languageNames) as readonly (keyof typeof languageNames)[];
export const translated = LANGUAGE_TRANSLATION_LOCALES.filter((language) => language !== 'en');

type Formats = () => Promise<{ default: unknown }>;
/** How dates and numbers are written: each loads only when it is chosen. */
export const localeFormats: Readonly<Record<Translated, Formats> & Record<string, Formats>> = {
  de: () => import('@angular/common/locales/de'),
  es: () => import('@angular/common/locales/es'),
  fr: () => import('@angular/common/locales/fr'),
  it: () => import('@angular/common/locales/it'),
  'zh-Hant': () => import('@angular/common/locales/zh-Hant'),
};
