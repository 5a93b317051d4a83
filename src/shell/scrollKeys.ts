import { isTypingTarget } from '../shared/keyboard';
import { scrollParent } from '../shared/windowedList/scrollParent';

/** How far each key scrolls, in heights of what it scrolls. */
const distances = new Map([
  ['PageDown', 0.9],
  ['PageUp', -0.9],
  ['ArrowDown', 0.1],
  ['ArrowUp', -0.1],
  ['End', 1e6],
  ['Home', -1e6],
]);

/**
 * Has the keys that scroll reach what fills the screen while the focus is on something around it, as in a screen that was
 * just opened. The browser scrolls only what the focus is in.
 */
export function startScrollKeys(): void {
  document.addEventListener('keydown', ({ key, target, defaultPrevented, ctrlKey, metaKey, altKey, shiftKey }) => {
    const distance = distances.get(key);
    if (!distance || defaultPrevented || ctrlKey || metaKey || altKey || shiftKey || isTypingTarget(target)) return;
    const middle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    const scrolled = middle && scrollParent(middle);
    // A card of a board scrolls, too, but isn't what one reads.
    if (!scrolled || scrolled === target || scrolled.clientHeight < innerHeight / 2) return;
    if (target instanceof Element && target.contains(scrolled)) scrolled.scrollBy(0, distance * scrolled.clientHeight);
  });
}
