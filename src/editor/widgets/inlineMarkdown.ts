import type { EditorView } from '@codemirror/view';
import { fileKind } from '../../bridge/fileKind';
import { isLinkAddress } from '../../shared/html/cleanAddress';
import { linkOfAddress, linkParts, splitAnchor } from '../../shared/text/linkText';
import { isAbsoluteUrl, linkedAddress } from '../../shared/text/webAddress';
import { linkDestination, withoutAngleBrackets } from '../dialect/linkDestination';
import { markdownNodeNames as node } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { ImageWidget, vaultPicture } from './ImageWidget';

/** A stretch of a note as it reads: an element and what it holds. */
export interface InlinePart {
  /** Null: a plain span. */
  readonly tag: string | null;
  readonly cls: string | null;
  readonly href: string | null;
  /** The link text that leads to a file. */
  readonly target: string | null;
  readonly kids: readonly InlineKid[];
}

type InlineKid = string | InlinePart | ImageWidget;

/** The file that a link text leads to, or null. */
export type ResolveLink = (target: string) => string | null;

const inlineElementOf: Readonly<Record<string, string>> = {
  StrongEmphasis: 'strong',
  Emphasis: 'em',
  InlineCode: 'code',
  Strikethrough: 'del',
  [node.highlight]: 'mark',
};

const inlineClassOf: Readonly<Record<string, string>> = {
  InlineCode: 'orvu-code-inline',
  [node.tag]: 'orvu-tag',
  [node.inlineMath]: 'orvu-math',
  [node.blockMath]: 'orvu-math',
};

/** What belongs to the source only. An address that stands by itself is a link all the same. */
const inlineHiddenNodes: ReadonlySet<string> = new Set([
  'EmphasisMark',
  'CodeMark',
  'StrikethroughMark',
  'LinkMark',
  'URL',
  'LinkTitle',
  node.highlightMark,
  node.wikilinkMark,
  node.wikilinkTarget,
  node.wikilinkAlias,
  node.mathMark,
  node.tagMark,
  node.blockId,
]);

/** What a table cell holds, as it reads. Positions of the cell count in `source`. */
export function inlineMarkdownParts(cell: SyntaxNode, source: string, resolve: ResolveLink): InlinePart {
  const textOf = ({ from, to }: SyntaxNode) => source.slice(from, to);

  function readRange(parent: SyntaxNode, from: number, to: number): InlineKid[] {
    const kids: InlineKid[] = [];
    let position = from;
    for (let child = parent.firstChild; child && child.to <= to; child = child.nextSibling) {
      if (child.from < position) continue;
      kids.push(cellText(source.slice(position, child.from)), ...readNode(child));
      position = child.to;
    }
    kids.push(cellText(source.slice(position, to)));
    return kids.filter((kid) => kid !== '');
  }

  function readNode(child: SyntaxNode): readonly InlineKid[] {
    const { name, from, to } = child;
    switch (name) {
      case node.wikilink:
      case node.embed:
        return [readNoteLink(textOf(child))];
      case 'Link':
      case 'Image':
        return readLink(child);
      case 'Autolink':
        return child.getChildren('URL').flatMap(readNode);
      case 'URL':
        return [webLink(linkedAddress(textOf(child)), [textOf(child)])];
      case 'Escape':
        return [textOf(child).slice(1)];
      case 'Entity':
        return [decodeEntity(textOf(child))];
      case 'HTMLTag':
        return [/^<br\b/i.test(textOf(child)) ? part('br') : cellText(textOf(child))];
      case 'LinkMark':
        // "[x]" without an address is text.
        return child.parent && linkDestination(child.parent) ? [] : [textOf(child)];
    }
    if (inlineHiddenNodes.has(name)) return [];
    const kids = readRange(child, from, to);
    const tag = inlineElementOf[name] ?? null;
    const cls = inlineClassOf[name] ?? null;
    return tag || cls ? [part(tag, { cls, kids })] : kids;
  }

  function readNoteLink(text: string): InlineKid {
    const { target, label } = linkParts(cellText(text).replace(/^!?\[\[|\]\]$/g, ''));
    const picture = text.startsWith('!') && pictureAt(target, label ?? '');
    return picture || fileLink(target, [label ?? target]);
  }

  /** Files of other kinds have no room in a cell, and are links. */
  function pictureAt(link: string, caption: string): ImageWidget | null {
    const path = resolve(splitAnchor(link).target);
    return path !== null && fileKind(path) === 'image' ? vaultPicture(path, caption, false) : null;
  }

  /** "[text](address)" and "![text](address)", to a page or to a file. */
  function readLink(link: SyntaxNode): readonly InlineKid[] {
    const url = linkDestination(link);
    const [open, close] = link.getChildren('LinkMark');
    if (!url || !open || !close) return readRange(link, link.from, link.to);
    const address = withoutAngleBrackets(textOf(url));
    const isPicture = link.name === 'Image' && !isAbsoluteUrl(address);
    const picture = isPicture && pictureAt(linkOfAddress(address), cellText(source.slice(open.to, close.from)));
    if (picture) return [picture];
    const label = readRange(link, open.to, close.from).map(withoutLinks);
    const kids = label.length > 0 ? label : [address];
    return [isAbsoluteUrl(address) ? webLink(linkedAddress(address), kids) : fileLink(linkOfAddress(address), kids)];
  }

  function fileLink(link: string, kids: readonly InlineKid[]): InlinePart {
    const { target, anchor } = splitAnchor(link);
    const path = resolve(target);
    // "#Heading" is a place in the note itself.
    if (!path) return part('a', { cls: target ? 'orvu-link orvu-unresolved' : 'orvu-link', target: link, kids });
    const place = anchor ? `#${encodeURIComponent(anchor)}` : '';
    return part('a', { cls: 'orvu-link', href: `orvu://note/${encodeURIComponent(path)}${place}`, target: link, kids });
  }

  return part(null, { kids: readRange(cell, cell.from, cell.to) });
}

function part(tag: string | null, { cls = null, href = null, target = null, kids = [] }: Partial<InlinePart> = {}) {
  return { tag, cls, href, target, kids };
}

function webLink(href: string, kids: readonly InlineKid[]): InlinePart {
  return part('a', { cls: 'orvu-link orvu-external', href, kids });
}

/** A picture that is itself a link: the outer link counts. */
function withoutLinks(kid: InlineKid): InlineKid {
  if (typeof kid === 'string' || kid instanceof ImageWidget) return kid;
  const kids = kid.kids.map(withoutLinks);
  return kid.tag === 'a' ? part(null, { kids }) : { ...kid, kids };
}

/** In a cell, "|" is written "\|" everywhere, even in code. */
function cellText(text: string): string {
  return text.replaceAll('\\|', '|');
}

function decodeEntity(text: string): string {
  return new DOMParser().parseFromString(`<i>${text}`, 'text/html').body.textContent;
}

/** Draws what a part holds into an element. */
export function appendInlineNodes(parent: HTMLElement, { kids }: InlinePart, view: EditorView): void {
  for (const kid of kids) {
    if (typeof kid === 'string' || kid instanceof ImageWidget) {
      parent.append(typeof kid === 'string' ? kid : kid.toDOM(view));
      continue;
    }
    const element = document.createElement(kid.tag ?? 'span');
    if (kid.cls) element.className = kid.cls;
    if (kid.href && isLinkAddress(kid.href)) element.setAttribute('href', kid.href);
    if (kid.target) element.dataset.target = kid.target;
    appendInlineNodes(element, kid, view);
    parent.append(element);
  }
}
