const focusable = [
  'a[href]',
  ...['button', 'input', 'select', 'textarea'].map((name) => `${name}:not([disabled])`),
  '[tabindex]',
].map((selector) => `${selector}:not([tabindex="-1"])`);

/**
 * Key handler of an overlay that keeps the Tab key inside it: from the last control on to the first, and back. What
 * took the focus only because the overlay opened, such as its title, counts as lying before the first.
 */
export function trapTabFocus(event: KeyboardEvent): void {
  const overlay = event.currentTarget;
  if (event.key !== 'Tab' || !(overlay instanceof HTMLElement)) return;

  const focused = document.activeElement;
  const controls = [...overlay.querySelectorAll<HTMLElement>(focusable.join())].filter(
    (control) => control === focused || control.getClientRects().length > 0,
  );
  const first = controls.at(0);
  const last = controls.at(-1);
  if (!first || !last) return;

  const isBeforeFirst = focused?.matches('[tabindex="-1"]') && isFollowedBy(focused, first);
  if (event.shiftKey && (focused === first || isBeforeFirst)) moveFocus(event, last);
  else if (!event.shiftKey && focused === last) moveFocus(event, first);
}

function isFollowedBy(element: Element, other: Element): boolean {
  return (element.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
}

function moveFocus(event: KeyboardEvent, target: HTMLElement): void {
  event.preventDefault();
  target.focus();
}
