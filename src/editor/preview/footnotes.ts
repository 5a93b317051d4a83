import type { Text } from '@codemirror/state';

/** A line "[^id]: text". */
export interface FootnoteDefinition {
  readonly id: string;
  /** Characters of "[^id]", without the colon. */
  readonly labelLength: number;
  /** Where the text begins, in its line. */
  readonly textFrom: number;
  readonly text: string;
}

/** Where a footnote is explained. */
export interface FootnotePlace {
  /** Counted from 1. */
  readonly line: number;
  readonly textFrom: number;
  readonly text: string;
}

/** What the definitions are found by: "[^A]" and "[^a]" are one footnote. */
export function footnoteKey(id: string): string {
  return id.toLowerCase();
}

/** The id of a text that is nothing but "[^id]". */
export function footnoteReference(text: string): string | null {
  return /^\[\^([^\]\s]+)\]$/.exec(text)?.[1] ?? null;
}

export function parseFootnoteDefinition(line: string): FootnoteDefinition | null {
  const match = /^\[\^([^\]\s]+)\]:(?:(\s+)(.*)|\s*)$/s.exec(line);
  const [, id, blanks = '', text = ''] = match ?? [];
  if (id === undefined) return null;
  const labelLength = id.length + 3;
  return { id, labelLength, textFrom: labelLength + 1 + blanks.length, text: text.trim() };
}

/** The first definition of each footnote. */
export function footnoteDefinitions(lines: Iterable<string>): ReadonlyMap<string, FootnotePlace> {
  const found = new Map<string, FootnotePlace>();
  let line = 0;
  for (const text of lines) {
    line += 1;
    const definition = text.startsWith('[') ? parseFootnoteDefinition(text) : null;
    const key = definition && footnoteKey(definition.id);
    if (definition && key !== null && !found.has(key)) {
      found.set(key, { line, textFrom: definition.textFrom, text: definition.text });
    }
  }
  return found;
}

const indexes = new WeakMap<Text, ReadonlyMap<string, FootnotePlace>>();

/** The footnotes of a text, by `footnoteKey`. Each text is read once. */
export function footnoteIndex(doc: Text): ReadonlyMap<string, FootnotePlace> {
  const known = indexes.get(doc) ?? footnoteDefinitions(doc.iterLines());
  indexes.set(doc, known);
  return known;
}
