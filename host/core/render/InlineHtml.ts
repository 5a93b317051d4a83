import { markdownNodeNames as dialect } from '../../../src/editor/dialect/nodeNames';
import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { noteNestingLimit } from '../../../src/shared/fileLimits';
import { isPlaceholder, lastEnds } from '../../../src/shared/html/placeholders';
import { escapeHtml } from '../escapeHtml';
import { embedNotice } from './embedNotice';
import type { Footnotes } from './Footnotes';
import { footnoteNodes } from './footnoteGrammar';
import { type Destination, type LinkDefinitions, readDestination } from './LinkDefinitions';
import { attributeText } from './markdownEscapes';
import { type Caption, mediaHtml, webPictureHtml } from './mediaHtml';
import { fileTarget, type NoteLinks } from './NoteLinks';
import { closeElements, rawHtml, textIn } from './rawHtml';

/** Marks around words, and the elements that stand for them. */
const elements: ReadonlyMap<string, string> = new Map([
  ['Emphasis', 'em'],
  ['StrongEmphasis', 'strong'],
  ['Strikethrough', 'del'],
  [dialect.highlight, 'mark'],
]);

/** What belongs to the source alone. */
const hidden: ReadonlySet<string> = new Set([
  'EmphasisMark',
  'StrikethroughMark',
  'HeaderMark',
  'QuoteMark',
  'TaskMarker',
  'Comment',
  'ProcessingInstruction',
  dialect.highlightMark,
]);

/** What is shown where it is named: a file of the vault or, where `target` is null, a picture from the web. */
export interface Picture extends Caption {
  readonly target: string | null;
  readonly address: string;
}

/** The words of a note as HTML: whatever stands within one block. */
export class InlineHtml {
  /** The names of blocks that stand on their blocks already, by position. */
  readonly placedNames = new Set<number>();
  /** Elements that HTML in the note has begun, and not yet ended. */
  readonly openElements: string[] = [];
  private ends: ReadonlyMap<string, number> | null = null;
  private isInLink = false;
  private isInCell = false;
  private depth = 0;

  constructor(
    private readonly text: string,
    readonly links: NoteLinks,
    private readonly definitions: LinkDefinitions,
    private readonly footnotes: Footnotes,
  ) {}

  /** The words of a whole block. */
  of(block: SyntaxNode): string {
    return this.between(block.firstChild, block.from, block.to);
  }

  /** The words of a table's cell, where "|" is written "\|", even in code. */
  ofCell(cell: SyntaxNode): string {
    this.isInCell = true;
    const html = this.of(cell);
    this.isInCell = false;
    return html;
  }

  /** A stretch of a block's text, whose nodes are `first` and some that follow it. */
  between(first: SyntaxNode | null, from: number, to: number): string {
    const { length } = this.openElements;
    return this.run(first, from, to) + closeElements(this.openElements, length);
  }

  /** What "![[file|caption]]", "![caption](address)" or "![caption][label]" shows. Null for all other nodes. */
  pictureIn(node: SyntaxNode): Picture | null {
    if (node.name === dialect.embed) {
      const { target, alias } = this.targetAndAlias(node);
      return target ? { target, address: '', caption: escapeHtml(alias), title: '' } : null;
    }
    const destination = node.name === 'Image' ? this.destinationOf(node) : null;
    if (!destination) return null;
    const { address, title } = destination;
    const caption = textIn(this.labelOf(node));
    return { target: fileTarget(address), address, caption, title: attributeText(title) };
  }

  /** HTML of the note. It begins at `from` in `around`, which shows what touches it. */
  html(source: string, around = source, from = 0): string {
    const isEnded = (name: string) => this.isEnded(name);
    return rawHtml(source, this.openElements, (at) => isPlaceholder(around, from + at, isEnded));
  }

  /** Whether an element is ended in the note, at `from` or behind it. */
  isEnded(name: string, from = 0): boolean {
    this.ends ??= lastEnds(this.text);
    return (this.ends.get(name) ?? -1) >= from;
  }

  private run(first: SyntaxNode | null, from: number, to: number): string {
    let html = '';
    let position = from;
    for (let node = first; node && node.from < to; node = node.nextSibling) {
      if (node.to <= position) continue;
      html += this.words(position, node.from);
      // Of what reaches beyond the stretch, only the words belong to it.
      const isWhole = node.from >= position && node.to <= to;
      const end = Math.min(node.to, to);
      html += isWhole ? this.node(node) : this.run(node.firstChild, Math.max(node.from, position), end);
      position = node.name === 'HardBreak' || node.name === 'QuoteMark' ? this.skipBlanks(end) : end;
    }
    return html + this.words(position, to);
  }

  private content(node: SyntaxNode): string {
    return this.run(node.firstChild, node.from, node.to);
  }

  private node(node: SyntaxNode): string {
    if (hidden.has(node.name)) return '';
    if (this.depth === noteNestingLimit) return this.words(node.from, node.to);
    this.depth++;
    const element = elements.get(node.name);
    const html = element ? `<${element}>${this.content(node)}</${element}>` : this.construct(node);
    this.depth--;
    return html;
  }

  private construct(node: SyntaxNode): string {
    const source = this.text.slice(node.from, node.to);
    switch (node.name) {
      case 'Escape':
        return escapeHtml(source.slice(1));
      case 'Entity':
        return source;
      case 'HardBreak':
        return '<br>';
      case 'HTMLTag':
        return this.html(this.sourceOf(node), this.text, node.from);
      case 'InlineCode':
        return `<code class="orvu-code-inline">${escapeHtml(codeText(this.sourceOf(node)))}</code>`;
      case dialect.inlineMath:
        return `<span class="orvu-math">${escapeHtml(this.sourceOf(node))}</span>`;
      case dialect.blockMath:
        return `<span class="orvu-math-block">${escapeHtml(this.sourceOf(node).trim())}</span>`;
      case dialect.tag:
        return `<span class="orvu-tag">${escapeHtml(source)}</span>`;
      case dialect.blockId:
        return this.placedNames.has(node.from) ? '' : `<span id="block-${source.slice(1)}"></span>`;
      case footnoteNodes.reference:
        return this.isInLink ? escapeHtml(source) : this.footnotes.reference(source.slice(2, -1));
      case 'URL':
        return this.webAddress(source);
      case 'Autolink':
        return this.webAddress(source.slice(1, -1));
      case dialect.wikilink:
        return this.wikilink(node);
      case 'Link':
        return this.link(node);
      case dialect.embed:
      case 'Image':
        return this.picture(node);
      default:
        return this.content(node);
    }
  }

  private webAddress(source: string): string {
    const isWhole = /^[a-z][a-z\d+.-]*:/i.test(source);
    const address = isWhole ? source : source.includes('@') ? `mailto:${source}` : `https://${source}`;
    return this.isInLink ? escapeHtml(source) : this.links.toAddress({ address, title: '' }, escapeHtml(source));
  }

  private wikilink(node: SyntaxNode): string {
    const { target, alias } = this.targetAndAlias(node);
    const label = escapeHtml(alias || target);
    return this.isInLink || target === '' ? label : this.links.toFile(target, label);
  }

  /** "[label](address)", "[label][name of a definition]" or "[name of a definition]". */
  private link(node: SyntaxNode): string {
    const destination = this.destinationOf(node);
    if (!destination) return this.content(node);
    const wasInLink = this.isInLink;
    this.isInLink = true;
    const label = this.labelOf(node);
    this.isInLink = wasInLink;
    return wasInLink ? label : this.links.toAddress(destination, label);
  }

  private picture(node: SyntaxNode): string {
    const picture = this.pictureIn(node);
    if (!picture) return this.content(node);
    const { target, address, caption } = picture;
    if (target === null) return webPictureHtml(address, picture) ?? caption;
    const path = this.links.find(target);
    if (path === null) return embedNotice('span', 'unresolved embed', target);
    // Files that are no pictures, sounds or films are links where they stand in a line.
    const label = caption || escapeHtml(target);
    return mediaHtml(path, picture) ?? (this.isInLink ? label : this.links.toFile(target, label));
  }

  private destinationOf(node: SyntaxNode): Destination | null {
    const [open, close, bracket] = node.getChildren('LinkMark');
    if (!open || !close) return null;
    if (bracket) return readDestination(node, this.text);
    const label = node.getChild('LinkLabel');
    const isNamed = label !== null && label.to - label.from > 2;
    const name = isNamed ? this.text.slice(label.from + 1, label.to - 1) : this.text.slice(open.to, close.from);
    return this.definitions.find(name);
  }

  private labelOf(node: SyntaxNode): string {
    const [open, close] = node.getChildren('LinkMark');
    return open && close ? this.run(open.nextSibling, open.to, close.from) : '';
  }

  private targetAndAlias(node: SyntaxNode): { readonly target: string; readonly alias: string } {
    const read = (name: string) => {
      const part = node.getChild(name);
      const source = part ? this.text.slice(part.from, part.to) : '';
      return (this.isInCell ? source.replaceAll('\\|', '|') : source).trim();
    };
    return { target: read(dialect.wikilinkTarget), alias: read(dialect.wikilinkAlias) };
  }

  /** Source between nodes. Blanks around a line's end mean nothing. */
  private words(from: number, to: number): string {
    if (from >= to) return '';
    const words = this.text.slice(from, to);
    return escapeHtml(words.includes('\n') ? words.replace(/(?<![ \t])[ \t]*\n[ \t]*/g, '\n') : words);
  }

  /** What a node holds between its own marks, without those of the quote that it stands in. */
  sourceOf(node: SyntaxNode): string {
    let source = '';
    let position = node.from;
    for (let mark = node.firstChild; mark; mark = mark.nextSibling) {
      source += this.text.slice(position, mark.from);
      position = mark.name === 'QuoteMark' ? this.skipBlanks(mark.to) : mark.to;
    }
    source += this.text.slice(position, node.to);
    return this.isInCell ? source.replaceAll('\\|', '|') : source;
  }

  private skipBlanks(position: number): number {
    let end = position;
    while (this.text[end] === ' ' || this.text[end] === '\t') end++;
    return end;
  }
}

/** Code may stand one blank away from its marks, and goes over line ends as text does. */
function codeText(source: string): string {
  const line = source.replace(/(?<![ \t])[ \t]*\n[ \t]*/g, ' ');
  return line.startsWith(' ') && line.endsWith(' ') && line.trim() !== '' ? line.slice(1, -1) : line;
}
