import { field, isPlainObject, range, record } from '../shared/recordRules';

/** What scrolls on screens of lists, columns and tables. Notes, mail and meetings remember more than that. */
const scrollers = [
  '.orvu-tasks-body',
  '.orvu-matrix',
  '.orvu-board',
  '.orvu-board-body',
  '.orvu-base-body',
  '.orvu-cal-weeks',
  '.orvu-cal-year',
  '.orvu-cal-agenda',
  '.orvu-cal-journal',
  '.orvu-sheet-scroll',
].join();

const offset = field(range(0, Number.MAX_SAFE_INTEGER), 0);
const readOffsets = record({ top: offset, left: offset });

/** How far the open screen is scrolled; empty for one that isn't. */
export function listPlace(): { readonly scrolled?: readonly unknown[] } {
  const scrolled = [...document.querySelectorAll(scrollers)].map(({ scrollTop: top, scrollLeft: left }) => ({
    top,
    left,
  }));
  return scrolled.some(({ top, left }) => top > 0 || left > 0) ? { scrolled } : {};
}

/** Scrolls a new screen to where it was left, as soon as it is long enough. A finger ends the wait. */
export function returnToList(root: HTMLElement, state: unknown): void {
  if (!isPlainObject(state) || !Array.isArray(state.scrolled)) return;
  const left = state.scrolled.map((stored) => readOffsets(stored));
  const end = performance.now() + 1500;
  let isTouched = false;
  root.addEventListener('pointerdown', () => (isTouched = true), { once: true, capture: true });
  const scroll = () => {
    if (isTouched) return;
    const found = root.querySelectorAll(scrollers);
    const isThere = left.map((place, index) => {
      const scroller = found[index];
      scroller?.scrollTo(place);
      return scroller && Math.abs(scroller.scrollTop - place.top) < 1 && Math.abs(scroller.scrollLeft - place.left) < 1;
    });
    if (isThere.includes(false) || isThere.includes(undefined)) {
      if (performance.now() < end) requestAnimationFrame(scroll);
    }
  };
  scroll();
}
