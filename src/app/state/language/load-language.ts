import { loadTranslations } from '@angular/localize';
import type { LocaleText } from 'ag-grid-community';
import { matchSupportedLocaleId } from '#kit/text/match-locale';
import { LANGUAGE_TRANSLATION_LOCALES, localeFormats } from './languages.ts';

export interface Language {
  /** The locale for dates and numbers. Its formats are registered with Angular. */
  localeId: string;
  /** The language of the texts. */
  translationLocaleId: string;
  /** The texts of the grid library, or undefined for English. */
  gridWords?: LocaleText;
}

const english: Language = { localeId: 'en', translationLocaleId: 'en' };

/**
 * Loads formats and translations; what can't be loaded stays English. Call it before importing any module with texts,
 * because modules translate their constants when they are loaded.
 */
export async function loadLanguage(wanted: string): Promise<Language> {
  const localeId = matchSupportedLocaleId([wanted], ['en', ...Object.keys(localeFormats)]) ?? 'en';
  const translationLocaleId = matchSupportedLocaleId([wanted], LANGUAGE_TRANSLATION_LOCALES) ?? 'en';
  const language = { localeId, translationLocaleId };
  try {
    if (localeId !== 'en') {
      const { registerLocaleData } = await import('@angular/common');
      registerLocaleData((await localeFormats[localeId]!()).default, localeId);
    }
  } catch (error) {
    console.error(`The formats of ${localeId} could not be loaded:`, error);
    language.localeId = english.localeId;
  }
  if (translationLocaleId === 'en') return language;
  try {
    loadTranslations(readTranslations(await fetchTranslations(translationLocaleId)));
    const { gridWords } = await import('./grid-words.ts');
    return { ...language, gridWords: gridWords[translationLocaleId] };
  } catch (error) {
    console.error(`The texts of ${translationLocaleId} could not be loaded:`, error);
    return { ...language, translationLocaleId: 'en' };
  }
}

async function fetchTranslations(language: string): Promise<TranslationFile> {
  const reply = await fetch(`assets/i18n/${language}.json`);
  if (!reply.ok) throw new Error(`assets/i18n/${language}.json: ${reply.status}`);
  return reply.json();
}

/** Translations by message id, or a list that also has the English texts, for translators. */
export type TranslationFile =
  | Readonly<Record<string, string>>
  | readonly { readonly term: string; readonly source?: string; readonly definition?: string }[];

/** Returns the translations by message id. Texts without one are left out, so they stay English. */
export function readTranslations(file: TranslationFile): Record<string, string> {
  const entries = Array.isArray(file) ? file.map(({ term, definition }) => [term, definition]) : Object.entries(file);
  return Object.fromEntries(entries.filter(([, text]) => text));
}
