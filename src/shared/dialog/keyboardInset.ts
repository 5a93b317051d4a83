/**
 * Tells the style sheets how much of the window's foot the on-screen keyboard covers, so that dialogs and toasts stay
 * above it. It is nothing where the window itself gets smaller instead. Gives the function that ends this.
 */
export function trackKeyboardInset(): () => void {
  const view = window.visualViewport;
  const root = document.documentElement;
  if (!view) return () => {};
  const update = () => {
    // Pinching makes the view smaller too, by its scale.
    const covered = Math.round(window.innerHeight - view.height * view.scale);
    root.style.setProperty('--orvu-keyboard-h', `${Math.max(0, covered)}px`);
  };
  view.addEventListener('resize', update);
  return () => {
    view.removeEventListener('resize', update);
    root.style.removeProperty('--orvu-keyboard-h');
  };
}
