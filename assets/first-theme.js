// Runs before the page is drawn for the first time, or it would be light for a moment. There is no body yet: the root
// has the class until the application shows the theme (src/app/state/theme.ts, which names both texts).
document.documentElement.classList.toggle('dark-theme', localStorage.getItem('themeSelected') === 'dark-theme');
