// Runs before anything is drawn: the chosen theme of last time. The page's settings follow.
const theme = localStorage.getItem('orvu-app-theme');
if (theme === 'light' || theme === 'dark') document.documentElement.dataset.theme = theme;
