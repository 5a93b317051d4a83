import { field, isPlainObject, range, record, text, whole } from '../shared/recordRules';
import { requirePageElement } from './pageElement';

/** Less than 0 where a text runs from right to left. */
const pixels = field(range(-1e9, 1e9), 0);

/** A part of a screen that is scrolled, as `nth` of those with this class. */
const readPart = record({ name: field(text, ''), nth: field(whole(0, 1e9), 0), top: pixels, left: pixels });
type ScrolledPart = ReturnType<typeof readPart>;

/** What was ever scrolled in the open screen. To ask each of its elements takes long. */
let movedParts = new Set<Element>();

/** One function, so that screens shown one after the other add it once. */
function rememberPart({ target }: Event): void {
  if (target instanceof Element) movedParts.add(target);
}

/** How far the parts of the open screen are scrolled; empty where it shows its beginning. */
export function scrollPlace(): { readonly scrolled?: readonly ScrolledPart[] } {
  const root = requirePageElement('surface');
  const scrolled = [...movedParts]
    .filter(({ isConnected, scrollTop, scrollLeft }) => isConnected && (scrollTop !== 0 || scrollLeft !== 0))
    .map((part) => {
      const [name = ''] = part.classList;
      const nth = [...root.getElementsByClassName(name)].indexOf(part);
      return { name, nth, top: part.scrollTop, left: part.scrollLeft };
    });
  return scrolled.length > 0 ? { scrolled } : {};
}

let stopReturning = () => {};

/**
 * Scrolls a new screen to where it was left, each part as soon as it is there and long enough. Whoever touches a part
 * goes on from where it is by then.
 */
export function returnToScrollPlace(root: HTMLElement, state: unknown): void {
  stopReturning();
  movedParts = new Set();
  root.addEventListener('scroll', rememberPart, { capture: true, passive: true });
  if (!isPlainObject(state) || !Array.isArray(state.scrolled)) return;
  let left = state.scrolled.map((part) => readPart(part));
  const elementOf = ({ name, nth }: ScrolledPart) => root.getElementsByClassName(name)[nth];
  const keepGoing = (isLeft: (part: ScrolledPart) => boolean) => {
    left = left.filter(isLeft);
    if (left.length === 0) stopReturning();
  };
  const scroll = () =>
    keepGoing((part) => {
      const element = elementOf(part);
      element?.scrollTo({ top: part.top, left: part.left, behavior: 'instant' });
      return !element || Math.abs(element.scrollTop - part.top) > 1 || Math.abs(element.scrollLeft - part.left) > 1;
    });
  const onTouch = ({ target }: Event) => keepGoing((part) => !elementOf(part)?.contains(target as Node));

  const listening = new AbortController();
  const growth = new MutationObserver(scroll);
  stopReturning = () => {
    listening.abort();
    growth.disconnect();
  };
  for (const began of ['wheel', 'pointerdown', 'keydown']) {
    root.addEventListener(began, onTouch, { capture: true, passive: true, signal: listening.signal });
  }
  growth.observe(root, { childList: true, subtree: true, attributes: true });
  scroll();
}
