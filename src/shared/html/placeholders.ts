const placeholder = /(?<!>|\]\()<(?!orvu-)([a-z][\w-]*)(?: [^<>="'/\n]*)?>(?![<(])/iy;

/** HTML lets these go without an end. A "<div>" may lack its own in CommonMark's examples, too. */
const unendedElements = new Set(
  'br col colgroup dd div dt hr img li p rp rt tbody td tfoot th thead tr wbr'.split(' '),
);

/**
 * Whether a tag is none, but words that stand for others, as in "Dear <Name>" or "at <time>": nothing ends it. Where
 * another tag or the "(" of a link touches it, CommonMark's examples mean HTML.
 */
export function isPlaceholder(text: string, at: number, isEnded: (name: string) => boolean): boolean {
  placeholder.lastIndex = at;
  const name = placeholder.exec(text)?.[1]?.toLowerCase();
  if (name === undefined || unendedElements.has(name)) return false;
  // Browsers end a forgotten "<summary>" with what it stands in.
  return !isEnded(name) && !(name === 'summary' && isEnded('details'));
}

/** Where each element is ended for the last time. */
export function lastEnds(html: string): ReadonlyMap<string, number> {
  return new Map(
    Array.from(html.matchAll(/<\/([a-z][\w-]*)/gi), ({ 1: name = '', index }) => [name.toLowerCase(), index]),
  );
}
