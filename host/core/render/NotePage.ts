import { errorText } from '../../../src/shared/errorText';
import { embedDepthLimit, embeddedTextLimit } from '../../../src/shared/fileLimits';
import { baseName } from '../../../src/shared/pathParts';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { splitAnchor } from '../../../src/shared/text/linkText';
import { Bases } from '../bases/Bases';
import { queryHtml } from '../bases/queryHtml';
import { chartHtml } from '../charts/chartHtml';
import { diagramHtml } from '../diagrams/diagramHtml';
import { entryKind } from '../entryKind';
import { escapeHtml } from '../escapeHtml';
import { failure } from '../failures';
import type { NoteIndex } from '../index/noteIndex';
import type { Vault } from '../vault';
import { BlockHtml } from './BlockHtml';
import { embedNotice } from './embedNotice';
import { Footnotes } from './Footnotes';
import { InlineHtml } from './InlineHtml';
import { LinkDefinitions } from './LinkDefinitions';
import { isMedia } from './mediaHtml';
import { NoteLinks } from './NoteLinks';
import { parseNote } from './parseNote';

/** One page of HTML: a note, and the notes that it embeds. */
export class NotePage {
  /** Characters that may still be embedded. */
  private remainingText = embeddedTextLimit;

  constructor(
    private readonly vault: Vault,
    private readonly index: NoteIndex,
  ) {}

  /** A note of the vault, or the part of it that an anchor names. Null when there is no such part. */
  note(path: string, anchor = '', above: readonly string[] = []): string | null {
    const kind = entryKind(baseName(path));
    if (kind !== 'md' && kind !== 'html') throw failure(`${path} is no note`);
    const text = this.vault.text(path);
    if (above.length > 0) this.remainingText -= text.length;
    if (kind === 'html') return text;
    const properties = findFrontmatter(text);
    return this.text(properties?.closed ? text.slice(properties.end) : text, path, anchor, above);
  }

  /** Markdown as if it stood in the note at `path`. */
  text(source: string, path: string, anchor = '', above: readonly string[] = []): string | null {
    const note = parseNote(source);
    const footnotes = new Footnotes(note);
    const links = new NoteLinks(this.index, path);
    const inline = new InlineHtml(note.text, links, new LinkDefinitions(note), footnotes);
    const blocks = new BlockHtml(note.text, inline, {
      code: (language, code) => this.drawnCode(language, code, path),
      embed: (target, label, isAlone) => this.embed(target, isAlone ? label : null, links, [...above, path]),
    });
    const html = anchor ? blocks.section(note.root, anchor) : blocks.note(note.root);
    return html === null ? null : html + footnotes.list(anchor !== '', (definition) => blocks.within(definition));
  }

  private drawnCode(language: string, source: string, path: string): string | null {
    if (language === 'mermaid') return diagramHtml(this.vault, source);
    if (language === 'base' || language === 'table') return queryHtml(new Bases(this.vault, this.index), source, path);
    return language === 'chart' ? chartHtml(this.vault, source, path) : null;
  }

  /** A note, or a link in a box where nothing else stands in the line. All that may stand in one is null. */
  private embed(target: string, label: string | null, links: NoteLinks, above: readonly string[]): string | null {
    const path = links.find(target);
    const isNote = path !== null && /^(?:md|html)$/.test(entryKind(baseName(path)));
    const isShown = isNote && !above.includes(path) && above.length <= embedDepthLimit && this.remainingText > 0;
    if (isShown) return this.embeddedNote(path, target, above);
    if (label === null || (path !== null && isMedia(path))) return null;
    return path === null
      ? embedNotice('div', 'unresolved embed', target)
      : embedBox(target, links.toFile(target, label));
  }

  private embeddedNote(path: string, target: string, above: readonly string[]): string {
    const anchor = splitAnchor(target).anchor?.trim() ?? '';
    try {
      const html = this.note(path, anchor, above);
      return html === null ? embedNotice('div', 'embed anchor not found', target) : embedBox(target, html);
    } catch (error) {
      return embedNotice('div', errorText(error), target);
    }
  }
}

function embedBox(target: string, html: string): string {
  return `<div class="orvu-embed" data-target="${escapeHtml(target)}">${html}</div>`;
}
