import { AG_GRID_LOCALE_DE, AG_GRID_LOCALE_ES, AG_GRID_LOCALE_FR } from '@ag-grid-community/locale';
import type { LocaleText } from 'ag-grid-community';
import type { Translated } from './languages.ts';

export const gridWords: Readonly<Record<Translated, LocaleText>> = {
  de: AG_GRID_LOCALE_DE,
  es: AG_GRID_LOCALE_ES,
  fr: AG_GRID_LOCALE_FR,
};
