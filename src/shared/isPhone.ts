/** Whether the page runs on a phone: menus and a few views leave out what only a desktop has. */
export function isPhone(): boolean {
  return document.documentElement.dataset.orvuPlatform === 'phone';
}
