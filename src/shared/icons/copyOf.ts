import { memoize } from '../memoize';

type Draw = (host: Element | null) => void;

const originalOf = memoize((markup: string) => document.createRange().createContextualFragment(markup));

/**
 * A drawing as elements. The fixed text of it is read once and then copied: what comes into view while scrolling would have
 * it read each time, which leaves several times as much memory to clear away.
 */
export function copiedMarkup(markup: string): DocumentFragment {
  return document.importNode(originalOf(markup), true);
}

/** A reference that fills its element with a drawing: the same function for the same one, so Preact calls it once. */
export const copyOf = memoize(
  (markup: string): Draw =>
    (host) =>
      host?.replaceChildren(copiedMarkup(markup)),
);
