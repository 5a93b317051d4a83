import { allowedElements } from './allowedHtml';

const placeholder = /(?<!>)<(?!orvu-)([a-z][\w-]*)(?: [^<>="'/\n]*)?>(?![<(])/iy;

/**
 * Whether a tag is none, but words that stand for others, as in "Dear <Name>": no element that is ever shown is called so,
 * and nothing ends it. Where another tag or "(" touches it, CommonMark's examples mean HTML.
 */
export function isPlaceholder(text: string, at: number, isEnded: (name: string) => boolean): boolean {
  placeholder.lastIndex = at;
  const name = placeholder.exec(text)?.[1]?.toLowerCase();
  return name !== undefined && !allowedElements.html.has(name) && !isEnded(name);
}

/** Where each element is ended for the last time. */
export function lastEnds(html: string): ReadonlyMap<string, number> {
  return new Map(
    Array.from(html.matchAll(/<\/([a-z][\w-]*)/gi), ({ 1: name = '', index }) => [name.toLowerCase(), index]),
  );
}
