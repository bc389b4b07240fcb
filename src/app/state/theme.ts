/** The value of the dark theme, and the class on the page's body that switches it on. */
export const DARK_THEME = 'dark-theme';
export const THEME_KEY = 'themeSelected';

/** Without a choice the light theme applies. */
export const isDarkThemeStored = () => localStorage.getItem(THEME_KEY) === DARK_THEME;

export const showTheme = (dark: boolean) => document.body.classList.toggle(DARK_THEME, dark);
