/** The conditions that the filter editor builds, as expression text and back. */
import type { FilterLeaf, FilterOp } from '../../../../src/bridge/records/bases';
import { failure } from '../../failures';
import { numberOf } from '../cellValues';
import { fileFields } from '../rowValues';
import { unquoted } from './parseExpression';

/** P is the property, V a value, Q a value that is always quoted, L a list of values. */
const forms: readonly { readonly op: FilterOp; readonly form: string; readonly property?: string }[] = [
  { op: 'eq', form: 'P == V' },
  { op: 'ne', form: 'P != V' },
  { op: 'gt', form: 'P > V' },
  { op: 'ge', form: 'P >= V' },
  { op: 'lt', form: 'P < V' },
  { op: 'le', form: 'P <= V' },
  { op: 'contains', form: 'P.contains(V)' },
  { op: 'notContains', form: '!P.contains(V)' },
  { op: 'startsWith', form: 'P.startsWith(V)' },
  { op: 'endsWith', form: 'P.endsWith(V)' },
  { op: 'isEmpty', form: 'P.isEmpty()' },
  { op: 'isNotEmpty', form: '!P.isEmpty()' },
  { op: 'anyOf', form: '[L].contains(P)' },
  { op: 'noneOf', form: '![L].contains(P)' },
  { op: 'hasTag', form: 'file.hasTag(Q)', property: 'file.tags' },
  { op: 'inFolder', form: 'file.inFolder(Q)', property: 'file.folder' },
  { op: 'checked', form: 'P == true' },
  { op: 'unchecked', form: 'P == false' },
];

const quotedText = String.raw`"(?:[^"\\]|\\.)*"`;
const dayCall = String.raw`date\("\d{4}-\d{2}-\d{2}"\)`;
const value = String.raw`${quotedText}|${dayCall}|[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?`;
const word = String.raw`[^\s.,()[\]"'=!<>&|+*/%\-]+`;
/** Blanks and hyphens may join words. " - " is a subtraction. */
const plainKey = `${word}(?:(?: +|-+)${word})*`;
const bareName = String.raw`(?!(?:this|file|true|false|null)\b)[\p{L}_][\p{L}\p{M}\p{N}_]*`;
const property = String.raw`(?:note|formula)(?:\.${plainKey}|\[${quotedText}\])|file\.\w+|${bareName}`;

const slots: Readonly<Record<string, string>> = {
  P: `(?<property>${property})`,
  V: `(?<values>${value})`,
  Q: `(?<values>${quotedText})`,
  L: String.raw`\s*(?<values>(?:(?:${value})(?:\s*,\s*(?:${value}))*)?)\s*`,
  ' ': String.raw`\s*`,
};

const readers = forms.map((entry) => {
  const pattern = entry.form.replace(/[PVQL .()[\]]/g, (character) => slots[character] ?? `\\${character}`);
  return { ...entry, pattern: new RegExp(`^${pattern}$`, 'dsu') };
});
const eachValue = new RegExp(value, 'gs');
const wholePlainKey = new RegExp(`^${plainKey}$`, 'u');

/** The condition that a text spells. Null for every other expression. */
export function readLeaf(source: string): FilterLeaf | null {
  for (const { op, pattern, property } of readers) {
    const found = pattern.exec(source.trim())?.groups;
    const id = found && (property ?? readProperty(found.property ?? ''));
    if (id) return { property: id, op, values: (found.values?.match(eachValue) ?? []).map(readValue) };
  }
  return null;
}

function readProperty(text: string): string | null {
  const [, root, key] = /^(note|formula)\[(.*)\]$/s.exec(text) ?? [];
  if (key) return `${root}.${unquoted(key)}`;
  if (text.startsWith('file.')) return fileFields.has(text.slice('file.'.length)) ? text : null;
  return text.includes('.') ? text : `note.${text}`;
}

function readValue(literal: string): string {
  if (literal.startsWith('date(')) return unquoted(literal.slice('date('.length, -1));
  return literal.startsWith('"') ? unquoted(literal) : literal;
}

/**
 * A condition with its key in brackets, which is how `parseExpression` understands those with blanks and hyphens. The
 * values stay as they are written: "1.10" in quotes is no number. Any other expression comes back as it is.
 */
export function withBracketedKey(source: string): string {
  const text = source.trim();
  for (const { pattern } of readers) {
    const place = pattern.exec(text)?.indices?.groups?.property;
    const [, root, key] = (place && /^(note|formula)\.(.*)$/s.exec(text.slice(...place))) ?? [];
    if (place && root) return `${text.slice(0, place[0])}${root}[${JSON.stringify(key)}]${text.slice(place[1])}`;
  }
  return source;
}

/** The text of a condition. A key that would read as something else stands in brackets. */
export function writeLeaf({ property, op, values }: FilterLeaf): string {
  const form = forms.find((entry) => entry.op === op)?.form;
  if (!form) throw failure(`a filter has no operator “${op}”`);
  const [, root, key = ''] = /^(note|formula)\.(.*)$/s.exec(property) ?? [];
  const texts: Readonly<Record<string, string>> = {
    P: root && !wholePlainKey.test(key) ? `${root}[${JSON.stringify(key)}]` : property,
    V: writeValue(values[0] ?? ''),
    Q: JSON.stringify(values[0] ?? ''),
    L: values.map(writeValue).join(', '),
  };
  return form.replace(/[PVQL]/g, (slot) => texts[slot] ?? slot);
}

function writeValue(text: string): string {
  if (numberOf(text) !== null) return text;
  return /^\d{4}-\d{2}-\d{2}$/.test(text) ? `date("${text}")` : JSON.stringify(text);
}
