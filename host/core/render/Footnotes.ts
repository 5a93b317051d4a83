import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { escapeHtml } from '../escapeHtml';
import { footnoteLabel, footnoteNodes } from './footnoteGrammar';
import type { ParsedNote } from './parseNote';

interface Footnote {
  readonly id: string;
  readonly definition: SyntaxNode;
  /** Its name in a page that shows other notes too. */
  readonly place: string;
  /** The beginning of its text, as it is written. */
  readonly hint: string;
}

const longestHint = 200;

/** The footnotes of a note. Those that its text names come first, in that order. */
export class Footnotes {
  private readonly defined = new Map<string, Footnote>();
  private readonly named = new Set<Footnote>();

  constructor({ text, root }: ParsedNote) {
    const definitions = root.getChildren(footnoteNodes.definition);
    const page = definitions.length > 0 ? shortHash(text) : '';
    for (const definition of definitions) {
      const line = text.slice(definition.from, definition.from + longestHint).split('\n', 1)[0] ?? '';
      const [label = '', id = ''] = footnoteLabel.exec(line) ?? [];
      const key = id.toLowerCase();
      if (this.defined.has(key)) continue;
      const place = `${page}-${this.defined.size + 1}`;
      this.defined.set(key, { id, definition, place, hint: line.slice(label.length).trim() });
    }
  }

  /** "[^id]" */
  reference(id: string): string {
    const footnote = this.defined.get(id.toLowerCase());
    if (!footnote) return `<sup class="orvu-fn-ref is-missing" title="No definition">${escapeHtml(id)}</sup>`;
    const { place, hint } = footnote;
    const name = this.named.has(footnote) ? '' : ` id="fnref-${place}"`;
    this.named.add(footnote);
    const link = `<a href="#fn-${place}">${escapeHtml(id)}</a>`;
    return `<sup class="orvu-fn-ref"${name} title="${escapeHtml(hint)}">${link}</sup>`;
  }

  /**
   * The list below the text. Its heading is there for those who hear the page, and where a section is cut out that ends
   * with the text. `isPart`: only what was named is listed.
   */
  list(isPart: boolean, write: (definition: SyntaxNode) => string): string {
    let items = '';
    const add = (footnote: Footnote, label: string) => {
      items += `<li id="fn-${footnote.place}">${label}${write(footnote.definition)}</li>`;
    };
    // A footnote may name others, which then follow.
    for (const footnote of this.named) {
      add(footnote, `<a class="orvu-fn-label" href="#fnref-${footnote.place}">${escapeHtml(footnote.id)}</a>`);
    }
    for (const footnote of isPart ? [] : this.defined.values()) {
      if (!this.named.has(footnote)) add(footnote, `<span class="orvu-fn-label">${escapeHtml(footnote.id)}</span>`);
    }
    return items && `<h2 class="orvu-fn-head">Footnotes</h2><ul class="orvu-fn-list">${items}</ul>`;
  }
}

function shortHash(text: string): string {
  let hash = 0;
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 31) + text.charCodeAt(i)) | 0;
  return (hash >>> 0).toString(36);
}
