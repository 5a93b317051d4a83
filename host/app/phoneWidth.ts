/** Has a corner pull the phone wider, in a window that is larger than it. `lastLook.js` gives it that width again. */
export function startPulling(corner: HTMLElement): void {
  corner.addEventListener('pointerdown', ({ pointerId }) => corner.setPointerCapture(pointerId));
  corner.addEventListener('pointermove', ({ pointerId, clientX }) => {
    if (!corner.hasPointerCapture(pointerId)) return;
    // It stays in the middle of the window.
    const width = `${Math.round(Math.abs(2 * clientX - innerWidth))}px`;
    document.documentElement.style.setProperty('--phone-w', width);
    localStorage.setItem('orvu-app-width', width);
  });
}
