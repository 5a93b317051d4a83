import { linkParts } from '../../../src/shared/text/linkText';

const wikilink = /\[\[([^[\]\n]+)\]\]/g;

/** What the wikilinks in a text lead to: all that stands before their "|". For texts that are no Markdown. */
export function wikilinksIn(text: string): string[] {
  return Array.from(text.matchAll(wikilink), ([, inner = '']) => linkParts(inner).target).filter(Boolean);
}

/** The text with other targets in its wikilinks. */
export function withTargets(text: string, changed: (target: string) => string): string {
  return text.replace(wikilink, (_, inner: string) => {
    const { target } = linkParts(inner);
    return `[[${changed(target)}${inner.slice(target.length)}]]`;
  });
}
