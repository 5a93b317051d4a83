type Draw = (host: Element | null) => void;

const originals = new Map<string, DocumentFragment>();
const draws = new Map<string, Draw>();

/**
 * A drawing as elements. The fixed text of it is read once and then copied: what comes into view while scrolling would have
 * it read each time, which leaves several times as much memory to clear away.
 */
export function copiedMarkup(markup: string): DocumentFragment {
  const original = originals.get(markup) ?? document.createRange().createContextualFragment(markup);
  originals.set(markup, original);
  return document.importNode(original, true);
}

/** A reference that fills its element with a drawing: the same function for the same one, so Preact calls it once. */
export function copyOf(markup: string): Draw {
  const draw: Draw = draws.get(markup) ?? ((host) => host?.replaceChildren(copiedMarkup(markup)));
  draws.set(markup, draw);
  return draw;
}
