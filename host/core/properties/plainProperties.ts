import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { textValue } from './propertyValues';

/** A key with or without a value, an item of a list, or nothing. */
const line = /([\p{L}_][\p{L}\d_-]*):([^\r\n]*)\r?\n|( *)-( [^\r\n]*)\r?\n|\r?\n/uy;

/** Texts without any character that means something to YAML, quotes or brackets. */
const words = /^\p{L}[\p{L}\d ._/()!?+;-]*$/u;
const otherWords = /^(?:null|true|false)$/i;
const number = /^-?(?:0|[1-9]\d{0,14})(?:\.\d{1,9})?$/;
const dayOrTime = /^\d{4}-\d{2}-\d{2}(?:[T ]\d{2}:\d{2}(?::\d{2})?)?$/;
const quotedText = /^"([^"\\]*)"$|^'([^']*)'$/;
const bareWikilink = /^\[\[\p{L}[\p{L}\d ._/-]*\]\]$/u;
const list = /^\[([^[\]{}:#]*)\]$/;

/**
 * Reads properties as most notes have them, many times faster than the `yaml` library: words, numbers, days, simple lists.
 * Null for everything beyond, right or wrong: that is for the library.
 */
export function readPlainProperties(yaml: string): [key: string, value: FrontmatterValue][] | null {
  const properties: [string, FrontmatterValue][] = [];
  let items: FrontmatterValue[] = [];
  let indentation = '';
  // Of all blanks, only spaces are the same to YAML and to `trim`.
  if (/[^\S \r\n]/.test(yaml)) return null;
  line.lastIndex = 0;
  while (line.lastIndex < yaml.length) {
    const match = line.exec(yaml);
    if (!match) return null;
    const [, key, value = '', indent = '', item] = match;
    if (key !== undefined) {
      const read = value === '' || value.startsWith(' ') ? readValue(value.trim()) : null;
      if (!read) return null;
      properties.push([key, read]);
      items = [];
    } else if (item !== undefined) {
      const last = properties.at(-1);
      const read = readText(item.trim());
      if (!last || !read || (items.length === 0 ? last[1].t !== 'null' : indent !== indentation)) return null;
      items.push(read);
      indentation = indent;
      last[1] = { t: 'list', v: items };
    }
  }
  return properties;
}

function readValue(source: string): FrontmatterValue | null {
  if (source === '') return { t: 'null' };
  const inner = list.exec(source)?.[1];
  if (inner === undefined) return readText(source);
  const items = inner.trim() === '' ? [] : inner.split(',').map((item) => readText(item.trim()));
  return items.every((item) => item !== null) ? { t: 'list', v: items } : null;
}

function readText(source: string): FrontmatterValue | null {
  if (words.test(source)) return otherWords.test(source) ? null : { t: 'text', v: source };
  if (number.test(source)) return { t: 'number', v: Number(source) };
  if (dayOrTime.test(source) || bareWikilink.test(source)) return textValue(source);
  const quoted = quotedText.exec(source);
  return quoted && textValue(quoted[1] ?? quoted[2] ?? '');
}
