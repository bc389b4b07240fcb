/** The value of the dark theme, and the class on the page's body that switches it on. */
export const DARK_THEME = 'dark-theme';
export const THEME_KEY = 'themeSelected';

/** Without a choice the light theme applies. */
export const isDarkThemeStored = () => localStorage.getItem(THEME_KEY) === DARK_THEME;

export function showTheme(dark: boolean) {
  document.body.classList.toggle(DARK_THEME, dark);
  document.documentElement.classList.remove(DARK_THEME); // from assets/first-theme.js
}
