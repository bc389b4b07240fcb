import { effect, Service, signal } from '@angular/core';
import { DARK_THEME, isDarkThemeStored, showTheme, THEME_KEY } from './theme.ts';

/** The theme, for canvas drawings and for the settings; everything else follows the page's style by itself. */
@Service()
export class DarkModeService {
  private readonly dark = signal(isDarkThemeStored());
  readonly isDarkModeEnabled = this.dark.asReadonly();

  constructor() {
    effect(() => showTheme(this.dark()));
    // Another window has changed it.
    addEventListener('storage', ({ key }) => key === THEME_KEY && this.dark.set(isDarkThemeStored()));
  }

  /** "dark-theme" or an empty text for the light one. Remembered. */
  isDarkThemesActiveValue(theme: string) {
    localStorage.setItem(THEME_KEY, theme);
    this.dark.set(theme === DARK_THEME);
  }
}
