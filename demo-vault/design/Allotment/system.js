// Tells the stylesheet the season, so the poster by the gate changes by itself.
(() => {
  const seasons = ["winter", "spring", "summer", "autumn"];
  const month = new Date().getMonth();
  document.documentElement.dataset.season = seasons[Math.floor(((month + 1) % 12) / 3)];
})();
