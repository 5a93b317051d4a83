import { loadsFiles } from '../../../src/shared/html/cleanAddress';
import { escapeHtml } from '../escapeHtml';

const allowedElements = new Set(
  `a circle clippath defs desc ellipse feblend fecolormatrix fecomposite fedropshadow feflood fegaussianblur femerge
  femergenode feoffset filter g image line lineargradient marker mask path pattern polygon polyline radialgradient rect
  stop style svg switch symbol text textpath title tspan`.split(/\s+/),
);

/** What the HTML parser reads as HTML again, or as a style sheet: nothing but text may stand in them. */
const textElements = new Set(['desc', 'style', 'title']);

/** Deeper down, the HTML parsers of Chromium and WebKit no longer nest elements as they are written. */
const deepest = 100;

const openingTag = /<([a-z][\w:.-]*)((?:\s+[\w:.-]+\s*=\s*(?:"[^"<]*"|'[^'<]*'))*)\s*(\/?)>/iy;
const closingTag = /<\/([a-z][\w:.-]*)\s*>/iy;
const skipped = /<!--[\s\S]*?-->|<\?[\s\S]*?\?>/y;
const textRun = /[^<]+/y;
const attribute = /([\w:.-]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;

/**
 * A drawing that may stand in the page's own document, written anew from the parts known to be harmless: no script, no
 * handler, no link that runs or loads anything. Null for what isn't one well-formed `svg`.
 */
export function sanitiseSvg(svg: string): string | null {
  const text = svg.trim();
  const open: string[] = [];
  let clean = '';
  /** How many elements are open when the refused one is closed again. */
  let refusedAt: number | null = null;
  let at = 0;

  function take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = at;
    const match = pattern.exec(text);
    if (match) at = pattern.lastIndex;
    return match;
  }

  while (at < text.length) {
    if (take(skipped)) continue;
    const words = take(textRun);
    if (words) {
      if (open.length === 0) return null;
      if (refusedAt === null) clean += cleanText(words[0], open.at(-1));
      continue;
    }
    const closing = take(closingTag);
    if (closing) {
      if (open.pop() !== closing[1]) return null;
      if (refusedAt === null) clean += `</${closing[1]}>`;
      else if (refusedAt === open.length) refusedAt = null;
      if (open.length === 0) return at === text.length ? clean : null;
      continue;
    }
    const opening = take(openingTag);
    const [, name = '', attributes = '', end] = opening ?? [];
    if (!opening || open.length === deepest || (open.length === 0 && name !== 'svg')) return null;
    const isRefused = !allowedElements.has(name.toLowerCase()) || textElements.has(open.at(-1)?.toLowerCase() ?? '');
    if (refusedAt === null && !isRefused) clean += `<${name}${cleanAttributes(name, attributes)}${end}>`;
    if (end) continue;
    if (refusedAt === null && isRefused) refusedAt = open.length;
    open.push(name);
  }
  return null;
}

function cleanText(text: string, parent: string | undefined): string {
  const written = decoded(text);
  return parent?.toLowerCase() === 'style' && (loadsFiles(written) || written.includes('@')) ? '' : escapeHtml(written);
}

function cleanAttributes(element: string, attributes: string): string {
  return Array.from(attributes.matchAll(attribute), ([, name = '', double, single]) => {
    const value = decoded(double ?? single ?? '');
    return isAllowedAttribute(element.toLowerCase(), name.toLowerCase(), value)
      ? ` ${name}="${escapeHtml(value)}"`
      : '';
  }).join('');
}

function isAllowedAttribute(element: string, name: string, value: string): boolean {
  if (name.startsWith('on')) return false;
  if (name !== 'href' && name !== 'xlink:href') return !loadsFiles(value);
  // The URL standard skips blanks and control characters in an address.
  const address = value.replace(/[\p{Cc}\s]/gu, '');
  if (address.startsWith('#')) return true;
  if (element === 'image') return /^(?:https?:|data:image\/)/i.test(address);
  return element === 'a' && /^(?:https?|mailto|orvu):/i.test(address);
}

const characters: Readonly<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: '\u00a0',
};

/** The text that is meant. HTML has many more entities: written anew, all others stay what they look like. */
function decoded(text: string): string {
  return text.replace(/&(?:#x([\da-f]{1,6})|#(\d{1,7})|(\w+));/gi, (entity, hex, decimal, name) => {
    if (name) return Object.hasOwn(characters, name) ? (characters[name] ?? entity) : entity;
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
    return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : '';
  });
}
