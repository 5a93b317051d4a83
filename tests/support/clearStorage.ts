// Runs before each test file of the page. Files that run one after another share the browser's storage.
localStorage.clear();
sessionStorage.clear();
