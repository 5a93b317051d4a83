// Runs before anything is drawn: the theme and the width of last time. The page's settings follow.
const theme = localStorage.getItem('orvu-app-theme');
if (theme === 'light' || theme === 'dark') document.documentElement.dataset.theme = theme;
document.documentElement.style.setProperty('--phone-w', localStorage.getItem('orvu-app-width'));
