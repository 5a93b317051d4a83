type Draw = (host: Element | null) => void;

const draws = new Map<string, Draw>();

/**
 * A reference that fills its element with a drawing. The fixed text of it is read once and then copied: rows that come
 * into view while scrolling would have it read each time, which leaves several times as much memory to clear away.
 */
export function copyOf(markup: string): Draw {
  const known = draws.get(markup);
  if (known) return known;
  const original = document.createElement('span');
  original.innerHTML = markup;
  const draw: Draw = (host) => host?.replaceChildren(...original.cloneNode(true).childNodes);
  draws.set(markup, draw);
  return draw;
}
