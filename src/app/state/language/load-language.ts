import { loadTranslations } from '@angular/localize';
import type { LocaleText } from 'ag-grid-community';
import { matchSupportedLocaleId } from '#kit/text/match-locale';
import { LANGUAGE_TRANSLATION_LOCALES, localeFormats } from './languages.ts';

export interface Language {
  /** Writes dates and numbers; its formats are registered. */
  localeId: string;
  /** Of the texts. */
  translationLocaleId: string;
  /** The results grid's own words; none for English. */
  gridWords?: LocaleText;
}

const english: Language = { localeId: 'en', translationLocaleId: 'en' };

/** Must be done before anything that holds a text is imported. What can't be loaded stays English. */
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

/** By message id, or a list that also holds the English text for the translator. */
export type TranslationFile =
  | Readonly<Record<string, string>>
  | readonly { readonly term: string; readonly source?: string; readonly definition?: string }[];

/** Texts without a translation are left out, so they stay English. */
export function readTranslations(file: TranslationFile): Record<string, string> {
  const entries = Array.isArray(file) ? file.map(({ term, definition }) => [term, definition]) : Object.entries(file);
  return Object.fromEntries(entries.filter(([, text]) => text));
}
