/** The texts in the source are English. `npm run texts -- --write` writes the files for the other languages. */
export const languageNames = { en: 'English', fr: 'French', de: 'German', es: 'Spanish' };
export type Translated = Exclude<keyof typeof languageNames, 'en'>;

/** The languages of the screens. */
export const LANGUAGE_TRANSLATION_LOCALES = Object.keys(languageNames) as readonly (keyof typeof languageNames)[];
export const translated = LANGUAGE_TRANSLATION_LOCALES.filter((language) => language !== 'en');

type Formats = () => Promise<{ default: unknown }>;
/** Formats for dates and numbers. Only those of the chosen language are loaded. */
export const localeFormats: Readonly<Record<Translated, Formats> & Record<string, Formats>> = {
  de: () => import('@angular/common/locales/de'),
  es: () => import('@angular/common/locales/es'),
  fr: () => import('@angular/common/locales/fr'),
  it: () => import('@angular/common/locales/it'),
  'zh-Hant': () => import('@angular/common/locales/zh-Hant'),
};
