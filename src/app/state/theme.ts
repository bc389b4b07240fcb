/** The value of the dark theme, and the class on the page's body that switches it on. */
export const DARK_THEME = 'dark-theme';
export const THEME_KEY = 'themeSelected';

/** Returns false when the user has chosen no theme: the light one is the default. */
export const isDarkThemeStored = () => localStorage.getItem(THEME_KEY) === DARK_THEME;

export function showTheme(dark: boolean) {
  document.body.classList.toggle(DARK_THEME, dark);
  document.documentElement.classList.remove(DARK_THEME); // set by assets/first-theme.js
}
