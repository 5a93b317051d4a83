import type { Text } from '@codemirror/state';
import { memoize } from '../../shared/memoize';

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
interface FoundDefinition {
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
  const match = /^\[\^([^\]\s]+)\]:(?:(\s+)(.*))?$/s.exec(line.replace(/\r$/, ''));
  const [, id, blanks = '', text = ''] = match ?? [];
  if (id === undefined) return null;
  const labelLength = id.length + 3;
  return { id, labelLength, textFrom: labelLength + 1 + blanks.length, text: text.trim() };
}

type Footnotes = ReadonlyMap<string, FoundDefinition>;

/** The first definition of each footnote. */
export function footnoteDefinitions(lines: Iterable<string>): Footnotes {
  const found = new Map<string, FoundDefinition>();
  let line = 0;
  for (const text of lines) {
    line += 1;
    const definition = text.startsWith('[') ? parseFootnoteDefinition(text) : null;
    if (!definition || found.has(footnoteKey(definition.id))) continue;
    found.set(footnoteKey(definition.id), { line, textFrom: definition.textFrom, text: definition.text });
  }
  return found;
}

/**
 * The footnotes of a text, by `footnoteKey`. Texts share their parts with the ones they were edited from, and each part is
 * read once: a letter costs no walk through a long note.
 */
export const footnoteIndex = memoize(
  (doc: Text): Footnotes => (doc.children ? joined(doc.children) : footnoteDefinitions(doc.iterLines())),
  new WeakMap(),
);

function joined(parts: readonly Text[]): Footnotes {
  const found = new Map<string, FoundDefinition>();
  let linesBefore = 0;
  for (const part of parts) {
    for (const [key, definition] of footnoteIndex(part)) {
      if (!found.has(key)) found.set(key, { ...definition, line: definition.line + linesBefore });
    }
    linesBefore += part.lines;
  }
  return found;
}
