import { lastEnds } from '../../../src/shared/html/placeholders';

const words = (text: string): ReadonlySet<string> => new Set(text.split(' '));

/** Until its end, the HTML parser takes all that follows for text: without one, the rest of the note would vanish in it. */
const rawTextElements = words('title textarea style script xmp iframe noembed noframes noscript plaintext');
/** These have no end. A second one of a paragraph would begin another. */
const voidElements = words('area base br col embed hr img input link meta source track wbr p');
/** These may be left open inside another element. */
const endingWithParent = words('li dt dd tr td th thead tbody tfoot option');

const piece = /<!--.*?(?:-->|$)|<![a-z][^<>]*>|<(\/?)([a-z][\w-]*)(?:[^<>"']|"[^"]*"|'[^']*')*>|</gis;

/**
 * HTML that stands in a note, as it is written. What opens no whole tag is text, and what no reader sees is left out.
 * `open` holds the elements that the text around it has begun: nothing ends any others, so that notes stay in their boxes.
 * `isText` tells of a place whether the tag there is none.
 */
export function rawHtml(html: string, open: string[], isText: (at: number) => boolean): string {
  let ends: ReadonlyMap<string, number> | null = null;
  const hasEnd = (name: string, at: number) => {
    ends ??= lastEnds(html);
    return (ends.get(name) ?? -1) > at;
  };
  return html.replace(piece, (tag, slash: string | undefined, word: string | undefined, at: number) => {
    if (word === undefined) return tag === '<' ? '&lt;' : '';
    const name = word.toLowerCase();
    if (isText(at) || (rawTextElements.has(name) && !slash && !hasEnd(name, at))) return `&lt;${tag.slice(1)}`;
    if (voidElements.has(name) || tag.endsWith('/>')) return tag;
    if (slash) {
      const start = open.lastIndexOf(name);
      if (start >= 0) open.length = start;
      return start >= 0 ? tag : '';
    }
    open.push(name);
    return tag;
  });
}

/** Whether an element needs no end of its own. `depth`: how many others it lies in. */
export function endsWithParent(name: string, depth: number): boolean {
  return depth > 0 && endingWithParent.has(name);
}

/** Ends what was begun after the first `count` of the open elements. */
export function closeElements(open: string[], count: number): string {
  return open
    .splice(count)
    .map((name) => `</${name}>`)
    .reverse()
    .join('');
}

/** The words of some HTML, for an attribute. */
export function textIn(html: string): string {
  return html.replace(piece, '').replaceAll('"', '&quot;');
}
