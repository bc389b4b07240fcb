import { InjectionToken } from '@angular/core';
import type { LocaleText } from 'ag-grid-community';

/** The texts of the grid in the user's language. They are in their own file, so that providing them loads no grid. */
export const GRID_WORDS = new InjectionToken<LocaleText | undefined>('grid words', { factory: () => undefined });
