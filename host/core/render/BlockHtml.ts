import { type CalloutHeader, parseCalloutHeader } from '../../../src/editor/dialect/calloutHeader';
import { headingSlug } from '../../../src/editor/dialect/headingSlug';
import { markdownNodeNames as dialect } from '../../../src/editor/dialect/nodeNames';
import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { headingLimit, noteNestingLimit } from '../../../src/shared/fileLimits';
import { escapeHtml } from '../escapeHtml';
import { headingText } from '../index/headingText';
import { codeSource } from './codeSource';
import type { InlineHtml } from './InlineHtml';
import { isOnlyName, type ListPart, type NotePart, nameOfItem, outermostParts, partsIn } from './noteParts';
import { closeElements, endsWithParent } from './rawHtml';
import { tableHtml } from './tableHtml';

/** What stands among the blocks of a note but isn't written in it. Null for what has no drawing of its own. */
export interface Drawings {
  /** A code block in a language that is drawn. */
  readonly code: (language: string, source: string) => string | null;
  /** A file between the lines. `isAlone`: nothing else stands in its own. The label is HTML. */
  readonly embed: (target: string, label: string, isAlone: boolean) => string | null;
}

interface Piece {
  readonly html: string;
  readonly isText: boolean;
}

const directedBlock = /^<(?:(?:h\d|p|ul|ol|blockquote|details)\b|div class="orvu-(?:callout|table-box)")/;

/** The blocks of a note as HTML, one after the other. */
export class BlockHtml {
  private readonly hasRtlText: boolean;
  private headings = 0;
  private depth = 0;

  constructor(
    private readonly text: string,
    private readonly inline: InlineHtml,
    private readonly drawings: Drawings,
  ) {
    this.hasRtlText = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/.test(text);
  }

  /** A whole note. */
  note(root: SyntaxNode): string {
    return this.parts(outermostParts(root, this.text));
  }

  /** The block "^name", or a heading with all that belongs to it. Null when there is none. */
  section(root: SyntaxNode, anchor: string): string | null {
    const parts = outermostParts(root, this.text);
    if (anchor.startsWith('^')) {
      const part = parts.find(({ name }) => name && this.source(name) === anchor);
      return part ? this.parts([part]) : null;
    }
    const slug = headingSlug(anchor);
    const start = parts.findIndex(({ block }) => headingLevel(block) !== null && this.slugOf(block) === slug);
    const [heading, ...following] = start < 0 ? [] : parts.slice(start);
    if (!heading) return null;
    const level = headingLevel(heading.block) ?? 0;
    const end = following.findIndex(({ block }) => (headingLevel(block) ?? 7) <= level);
    return this.parts([heading, ...(end < 0 ? following : following.slice(0, end))]);
  }

  /** All that a quote, an item or a footnote holds. */
  within(parent: SyntaxNode, isTight = false): string {
    return this.parts(partsIn(parent, this.text), isTight);
  }

  private parts(parts: readonly NotePart[], isTight = false): string {
    const { openElements } = this.inline;
    const { length } = openElements;
    this.depth++;
    const html = parts.map((part) => this.withDirection(part, this.part(part, isTight))).join('');
    this.depth--;
    return html + closeElements(openElements, length);
  }

  /** In a text with words from right to left, each outermost block runs as it begins. */
  private withDirection({ block }: NotePart, html: string): string {
    const needsDirection = this.depth === 1 && this.hasRtlText && block.name !== 'HTMLBlock';
    return needsDirection ? html.replace(directedBlock, '$& dir="auto"') : html;
  }

  private part({ block, name, list }: NotePart, isTight: boolean): string {
    if (this.depth > noteNestingLimit) return `<p>${escapeHtml(this.source(block))}</p>`;
    const id = this.place(name);
    const level = headingLevel(block);
    if (level !== null) return this.heading(block, level);
    if (list) return this.list(block.name === 'OrderedList' ? 'ol' : 'ul', id, list);
    switch (block.name) {
      case 'Paragraph':
      case 'Task':
        return this.paragraph(block, id, isTight);
      case 'Blockquote':
        return this.quote(block, id);
      case 'FencedCode':
      case 'CodeBlock':
        return this.code(block, id);
      case 'Table':
        return tableHtml(block, this.text, id, isOnlyName, (cell) => this.inline.ofCell(cell));
      case 'HorizontalRule':
        return '<hr>';
      case 'HTMLBlock':
        return named(this.html(block), id);
      case 'CommentBlock':
      case 'ProcessingInstructionBlock':
        return this.afterComment(block, isTight);
      default:
        // Definitions.
        return '';
    }
  }

  private heading(block: SyntaxNode, level: number): string {
    // As the index does: nobody finds a way through more of them.
    const id = ++this.headings > headingLimit ? '' : ` id="${this.slugOf(block)}"`;
    return `<h${level}${id}>${this.inline.of(block).trim()}</h${level}>`;
  }

  private paragraph(block: SyntaxNode, id: string, isTight: boolean): string {
    const pieces = this.pieces(block.firstChild, block.from, block.to);
    if (block.name === 'Task') {
      const box = checkBox(this.isDone(block));
      const words = pieces[0]?.isText ? pieces.shift()?.html : '';
      pieces.unshift({ html: `${box} ${words}`, isText: true });
    }
    return paragraphs(pieces, id, isTight);
  }

  /** A stretch of text, apart from what stands in it but can't be part of a paragraph. */
  private pieces(first: SyntaxNode | null, from: number, to: number): Piece[] {
    const pieces: Piece[] = [];
    let start = from;
    let run = first;
    const addText = (end: number) => {
      const html = this.inline.between(run, start, end).trim();
      if (html) pieces.push({ html, isText: true });
    };
    for (let node = first; node && node.from < to; node = node.nextSibling) {
      const drawing = node.from >= from ? this.drawing(node, from, to) : null;
      if (drawing === null) continue;
      addText(node.from);
      pieces.push({ html: drawing, isText: false });
      start = node.to;
      run = node.nextSibling;
    }
    addText(to);
    return pieces;
  }

  private drawing(node: SyntaxNode, from: number, to: number): string | null {
    const isFormula = node.name === dialect.blockMath;
    const { target, caption = '' } = this.inline.pictureIn(node) ?? {};
    if (!isFormula && !target) return null;
    const isAlone = this.isAlone(node, from, to);
    if (target) return this.drawings.embed(target, caption || escapeHtml(target), isAlone);
    const source = escapeHtml(this.inline.sourceOf(node).trim());
    return isAlone ? `<div class="orvu-math-block">${source}</div>` : null;
  }

  /** Whether nothing else stands in the lines of a node. */
  private isAlone(node: SyntaxNode, from: number, to: number): boolean {
    let start = node.from;
    while (start > from && /[ \t>]/.test(this.text.charAt(start - 1))) start--;
    let end = node.to;
    while (end < to && /[ \t]/.test(this.text.charAt(end))) end++;
    return (start === from || this.text[start - 1] === '\n') && (end === to || this.text[end] === '\n');
  }

  private list(element: 'ol' | 'ul', id: string, { items, start, isTight }: ListPart): string {
    const direction = this.hasRtlText ? ' dir="auto"' : '';
    const rows = items.map((item) => {
      const task = item.getChild('Task');
      const kind = task ? ` class="orvu-task-item${this.isDone(task) ? ' is-done' : ''}"` : '';
      const name = this.place(nameOfItem(item, this.text));
      return `<li${kind}${name}${direction}>${this.within(item, isTight)}</li>`;
    });
    const number = element === 'ul' || start === 1 ? '' : ` start="${start}"`;
    return `<${element}${number}${id}>${rows.join('')}</${element}>`;
  }

  private isDone(task: SyntaxNode): boolean {
    return this.text[task.from + 1] !== ' ';
  }

  private quote(block: SyntaxNode, id: string): string {
    const lineEnd = this.text.indexOf('\n', block.from);
    const firstEnd = lineEnd < 0 ? block.to : Math.min(lineEnd, block.to);
    const header = parseCalloutHeader(this.text.slice(block.from, firstEnd));
    if (!header) return `<blockquote${id}>${this.within(block)}</blockquote>`;
    return this.callout(block, id, header, firstEnd);
  }

  /** The first line of its text is the title. */
  private callout(block: SyntaxNode, id: string, header: CalloutHeader, lineEnd: number): string {
    const [head, ...others] = partsIn(block, this.text);
    const first = head?.block.name === 'LinkReference' ? null : (head?.block.firstChild ?? null);
    const title = this.inline.between(first, block.from + header.headerEnd, lineEnd).trim() || titleOf(header);
    const end = head?.block.to ?? lineEnd;
    const body = (end > lineEnd ? paragraphs(this.pieces(first, lineEnd + 1, end)) : '') + this.parts(others);
    const attributes = `class="orvu-callout" data-kind="${header.kind}"${id}`;
    if (!header.foldable) return `<div ${attributes}><p class="orvu-callout-title">${title}</p>${body}</div>`;
    const open = header.collapsed ? '' : ' open';
    return `<details ${attributes}${open}><summary class="orvu-callout-title">${title}</summary>${body}</details>`;
  }

  private code(block: SyntaxNode, id: string): string {
    const source = codeSource(block, this.text);
    const info = block.getChild('CodeInfo');
    const language = info ? this.source(info).trim() : '';
    const drawing = this.drawings.code(language.toLowerCase(), source);
    if (drawing !== null) return named(drawing, id);
    const [word = ''] = language.split(/\s/, 1);
    return `<pre${id}><code${word && ` data-lang="${escapeHtml(word)}"`}>${escapeHtml(source)}</code></pre>`;
  }

  /** The rest of the line in which a comment ends is part of its block, and is HTML. */
  private afterComment(block: SyntaxNode, isTight: boolean): string {
    const source = this.inline.sourceOf(block).replace(/^\s*<\?.*?(?:\?>|$)/s, '');
    const html = this.html(block, source).trim();
    return html === '' || html.startsWith('<') ? html : paragraphs([{ html, isText: true }], '', isTight);
  }

  /** It may hold the blocks that follow, up to its end. Without an end, it would hold the rest of the note. */
  private html(block: SyntaxNode, source = this.inline.sourceOf(block)): string {
    const { openElements } = this.inline;
    const { length } = openElements;
    const html = this.inline.html(source);
    if (openElements.length <= length) return html;
    const isUnclosed = (name: string, at: number) => !this.inline.isEnded(name, block.to) && !endsWithParent(name, at);
    const unclosed = openElements.findIndex((name, at) => at >= length && isUnclosed(name, at));
    return unclosed < 0 ? html : html + closeElements(openElements, unclosed);
  }

  private slugOf(heading: SyntaxNode): string {
    return headingSlug(headingText(this.source(heading)));
  }

  /** The `id` of a block with a name. Each name stands in one place only. */
  private place(name: SyntaxNode | null): string {
    if (!name || this.inline.placedNames.has(name.from)) return '';
    this.inline.placedNames.add(name.from);
    return ` id="block-${this.source(name).slice(1)}"`;
  }

  private source({ from, to }: SyntaxNode): string {
    return this.text.slice(from, to);
  }
}

function headingLevel({ name }: SyntaxNode): number | null {
  const level = /^(?:ATX|Setext)Heading(\d)$/.exec(name)?.[1];
  return level ? Number(level) : null;
}

function paragraphs(pieces: readonly Piece[], id = '', isTight = false): string {
  const isWhole = pieces.every(({ isText }) => isText);
  const html = pieces.map((piece) =>
    piece.isText && !isTight ? `<p${isWhole ? id : ''}>${piece.html}</p>` : piece.html,
  );
  return isWhole ? html.join('') : named(html.join(''), id);
}

function checkBox(isDone: boolean): string {
  return `<input type="checkbox" class="orvu-checkbox" aria-label="Task" disabled${isDone ? ' checked' : ''}>`;
}

/** Without a title of its own, a callout is called by its kind. */
function titleOf({ raw }: CalloutHeader): string {
  const words = raw.replace(/[-_]+/g, ' ').trim().toLowerCase();
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** Drawings and HTML of the note have no place for the name of a block. */
function named(html: string, id: string): string {
  return id ? `<div${id}>${html}</div>` : html;
}
