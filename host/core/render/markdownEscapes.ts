import { escapeHtml } from '../escapeHtml';

/** Source whose backslashes only keep punctuation from meaning something, as the text that is meant. */
export function withoutEscapes(source: string): string {
  return source.replace(/\\([!-/:-@[-`{-~])/g, '$1');
}

/** An address or a title for an attribute, with the entities that it was written with. */
export function attributeText(text: string): string {
  return escapeHtml(text).replace(/&amp;((?:#\d{1,7}|#x[\da-f]{1,6}|[a-z][a-z\d]{1,31});)/gi, '&$1');
}

const namedCharacters: ReadonlyMap<string, string> = new Map(
  Object.entries({ amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: '\u00a0', szlig: 'ß' }),
);

/** Names like "uuml" are a letter and its accent. */
const accents: ReadonlyMap<string, string> = new Map(
  Object.entries({
    grave: '\u0300',
    acute: '\u0301',
    circ: '\u0302',
    tilde: '\u0303',
    uml: '\u0308',
    ring: '\u030a',
    cedil: '\u0327',
  }),
);

/** A text with characters in place of its numbered entities, and of those named ones that names of files have. */
export function withoutEntities(text: string): string {
  return text.replace(/&(#\d{1,7}|#x[\da-f]{1,6}|[a-z]+);/gi, (entity, name: string) => characterOf(name) ?? entity);
}

function characterOf(name: string): string | undefined {
  if (name.startsWith('#')) {
    const code = Number(`0${name.slice(1)}`);
    return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : undefined;
  }
  const accent = accents.get(name.slice(1));
  return accent ? (name.charAt(0) + accent).normalize() : namedCharacters.get(name);
}
