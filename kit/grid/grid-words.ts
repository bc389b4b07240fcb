import { InjectionToken } from '@angular/core';
import type { LocaleText } from 'ag-grid-community';

/** The grid's own words in the user's language. In a file of its own, so that whoever provides them loads no grid. */
export const GRID_WORDS = new InjectionToken<LocaleText | undefined>('grid words', { factory: () => undefined });
