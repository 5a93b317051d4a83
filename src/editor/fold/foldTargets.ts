import { syntaxTree } from '@codemirror/language';
import type { EditorState, Line, Text, Transaction } from '@codemirror/state';
import { memoize } from '../../shared/memoize';
import { type CalloutHeader, parseCalloutHeader, parseNestedCalloutHeader } from '../dialect/calloutHeader';
import type { TextRange } from '../text/lineRanges';

/** What a line folds away. */
export interface FoldTarget {
  /** Whether a fold mark on the line still means something. */
  readonly keep: boolean;
  readonly body: TextRange | null;
}

export interface Callout {
  readonly header: CalloutHeader;
  /** The lines below the header. */
  readonly body: TextRange | null;
}

interface Heading extends TextRange {
  readonly level: number;
}

type Tree = ReturnType<typeof syntaxTree>;

/** Kept with the tree: many folds ask for them after each change. */
const headingsOfTree = memoize((tree: Tree): readonly Heading[] => {
  const headings: Heading[] = [];
  const cursor = tree.cursor();
  for (let more = cursor.firstChild(); more; more = cursor.nextSibling()) {
    const level = /Heading([1-6])$/.exec(cursor.name)?.[1];
    if (level) headings.push({ from: cursor.from, to: cursor.to, level: Number(level) });
  }
  return headings;
}, new WeakMap());

/** The headings that are in no list and no quote, in order. */
export function topHeadings(state: EditorState): readonly Heading[] {
  return headingsOfTree(syntaxTree(state));
}

/** Place in the list of the first heading that starts at the position or later. */
function firstFrom(headings: readonly Heading[], position: number): number {
  let low = 0;
  let high = headings.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((headings[middle]?.from ?? position) < position) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** Place in `topHeadings` of the heading that starts on the line of `position`; -1 without one. */
function headingAt(state: EditorState, position: number): number {
  const line = state.doc.lineAt(position);
  const headings = topHeadings(state);
  const index = firstFrom(headings, line.from);
  const heading = headings[index];
  return heading && heading.from <= line.to ? index : -1;
}

/**
 * The text below a heading up to the next one of its rank, less the blank line before that. Null for a line without a
 * heading, for one with nothing below it, and while the end isn't known because the text is still being parsed.
 */
export function headingSection(state: EditorState, lineStart: number): TextRange | null {
  const { doc } = state;
  const headings = topHeadings(state);
  let index = headingAt(state, lineStart);
  const heading = headings[index];
  if (!heading) return null;
  const from = doc.lineAt(heading.to).to + 1;
  if (from > doc.length) return null;

  let next = headings[++index];
  while (next && next.level > heading.level) next = headings[++index];
  if (!next && syntaxTree(state).length < doc.length) return null;
  return withoutBlankEnd(doc, from, next ? doc.lineAt(next.from).from - 1 : doc.length);
}

function withoutBlankEnd(doc: Text, from: number, to: number): TextRange | null {
  if (to < from) return null;
  const last = doc.lineAt(to);
  if (last.text.trim()) return { from, to };
  return last.from > from ? { from, to: last.from - 1 } : null;
}

/** The callout that starts on the line of `position`; the outer one where two do. */
export function calloutAt(state: EditorState, position: number): Callout | null {
  const { doc } = state;
  const line = doc.lineAt(position);
  if (!line.text.includes('[!')) return null;
  const tree = syntaxTree(state);
  let callout: Callout | null = null;
  tree.iterate({
    from: line.from,
    to: line.to,
    enter(node) {
      if (callout) return false;
      if (node.name !== 'Blockquote' || node.from < line.from) return true;
      const header = parseCalloutHeader(doc.sliceString(node.from, line.to));
      if (!header) return true;
      callout = { header, body: node.to > line.to ? linesBelow(state, line, node.to, tree.length) : null };
      return false;
    },
  });
  return callout;
}

/** Null where the text is parsed no further: the quote may go on. */
function linesBelow({ doc }: EditorState, line: Line, end: number, parsed: number): TextRange | null {
  const { to } = doc.lineAt(end);
  return to < doc.length && to + 1 >= parsed ? null : { from: line.to + 1, to };
}

/** What folding the line that starts here hides. */
export function foldTarget(state: EditorState, lineStart: number): FoldTarget {
  const callout = calloutAt(state, lineStart);
  if (callout) return { keep: callout.header.foldable, body: callout.body };
  if (headingAt(state, lineStart) >= 0) return { keep: true, body: headingSection(state, lineStart) };
  // What isn't parsed yet may still turn out to be one of the two. Half a tree spans the line that it stopped before.
  const { doc } = state;
  return { keep: syntaxTree(state).length < Math.min(doc.lineAt(lineStart).to + 1, doc.length), body: null };
}

/** Whether a line reads "> [!tip]-", which is folded when the note opens. */
export function isCollapsedCallout(line: string): boolean {
  return line.includes('[!') && parseNestedCalloutHeader(line)?.header.collapsed === true;
}

/**
 * Starts of the lines that an edit has turned into headers of collapsed callouts. One that was there before and has only
 * moved, or whose title has changed, is none of them: its reader may have opened it.
 */
export function newlyCollapsedHeaders(tr: Transaction): number[] {
  const { startState, newDoc, changes } = tr;
  /** How many headers of each text there were, until each has been found again. */
  const before = new Map<string, number>();
  const after: { readonly start: number; readonly text: string }[] = [];
  let endA = -1;
  let endB = -1;
  changes.iterChangedRanges((fromA, toA, fromB, toB) => {
    endA = eachLine(startState.doc, Math.max(fromA, endA + 1), toA, (text) => {
      if (isCollapsedCallout(text)) before.set(text, (before.get(text) ?? 0) + 1);
    });
    endB = eachLine(newDoc, Math.max(fromB, endB + 1), toB, (text, start) => {
      if (isCollapsedCallout(text)) after.push({ start, text });
    });
  });
  const wasThere = (text: string) => {
    const count = before.get(text) ?? 0;
    before.set(text, count - 1);
    return count > 0;
  };
  const lineBefore = (start: number) => startState.doc.lineAt(changes.invertedDesc.mapPos(start, -1)).text;
  return after
    .filter(({ text }) => !wasThere(text))
    .filter(({ start }) => !wasThere(lineBefore(start)))
    .map(({ start }) => start);
}

/** Calls `look` for each line that the range touches. Answers the end of the last one. */
function eachLine(doc: Text, from: number, to: number, look: (text: string, start: number) => void): number {
  let end = from - 1;
  while (end < to) {
    const line = doc.lineAt(end + 1);
    look(line.text, line.from);
    end = line.to;
  }
  return end;
}
