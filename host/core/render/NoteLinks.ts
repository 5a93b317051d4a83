import { linkOfAddress, pathInLink, splitAnchor, stripFragment } from '../../../src/shared/text/linkText';
import { escapeHtml } from '../escapeHtml';
import type { NoteIndex } from '../index/noteIndex';
import type { Destination } from './LinkDefinitions';
import { attributeText, withoutEntities } from './markdownEscapes';

/** The links of one note as HTML. None has a relative address: following it would leave the app. */
export class NoteLinks {
  constructor(
    private readonly index: NoteIndex,
    /** Of the note in which they stand. */
    readonly path: string,
  ) {}

  /** The file that a link text names. "#Heading" alone is a place in the note itself. */
  find(target: string): string | null {
    const name = pathInLink(stripFragment(target));
    return name === '' ? this.path || null : this.index.find(name, this.path);
  }

  /** A link to a file, or to one that doesn't exist yet. The label is HTML. */
  toFile(target: string, label: string, title = ''): string {
    const path = this.find(target);
    const data = `data-target="${escapeHtml(target)}"${hint(title)}`;
    if (path === null) return `<a class="orvu-link orvu-unresolved" ${data}>${label}</a>`;
    const { anchor } = splitAnchor(target);
    const place = anchor === null ? '' : `#${encoded(anchor.trim())}`;
    return `<a class="orvu-link" ${data} href="orvu://note/${encoded(path)}${place}">${label}</a>`;
  }

  /** What "[label](address "title")" leads to. Where nothing may, the label is all. */
  toAddress({ address, title }: Destination, label: string): string {
    const target = fileTarget(address);
    if (target !== null) return target === '' ? label : this.toFile(target, label, title);
    const url = address.startsWith('//') ? `https:${address}` : address;
    if (!/^(?:https?|mailto|orvu):/i.test(url)) return label;
    return `<a class="orvu-link orvu-external" href="${attributeText(url)}"${hint(title)}>${label}</a>`;
  }
}

/** The link text that an address stands for. Null for addresses of the web and of apps. */
export function fileTarget(address: string): string | null {
  const name = withoutEntities(address);
  return /^(?:[a-z][a-z\d+.-]*:|\/\/)/i.test(name) ? null : linkOfAddress(name);
}

function encoded(text: string): string {
  return encodeURIComponent(text.toWellFormed());
}

function hint(title: string): string {
  return title && ` title="${attributeText(title)}"`;
}
