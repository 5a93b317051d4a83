import { syntaxTree } from '@codemirror/language';
import type { EditorState, Line } from '@codemirror/state';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import type { TextRange } from '../text/lineRanges';
import { writtenLine } from '../text/writtenLine';
import { footnoteReference } from './footnotes';

const marks = new Set<string>([
  'EmphasisMark',
  'StrikethroughMark',
  'CodeMark',
  'LinkMark',
  markdownNodeNames.highlightMark,
  markdownNodeNames.wikilinkMark,
]);

/** Their marks are read as they are written. */
const plainSource = new Set<string>(['FencedCode', 'Image', markdownNodeNames.embed]);

/** What takes no room in the line around a mark. Null for marks that are text. */
export function hiddenAround(state: EditorState, mark: SyntaxNode): TextRange | null {
  const { parent } = mark;
  if (!parent || !marks.has(mark.name) || plainSource.has(parent.name)) return null;
  if (mark.name === 'LinkMark') {
    if (parent.getChild('URL')) return closingOfLink(mark, parent) ?? mark;
    if (footnoteReference(state.sliceDoc(parent.from, parent.to)) === null) return null;
    return mark.from === parent.from ? { from: mark.from, to: mark.to + 1 } : mark;
  }
  // The name of a note stands aside behind other words.
  const alias = parent.name === markdownNodeNames.wikilink && parent.getChild(markdownNodeNames.wikilinkAlias);
  return alias && mark.to <= alias.from ? { from: parent.from, to: alias.from } : mark;
}

/** The address of a link stands aside with its brackets. */
function closingOfLink(mark: SyntaxNode, link: SyntaxNode): TextRange | null {
  const closing = link.name === 'Link' ? link.getChildren('LinkMark')[1] : undefined;
  return closing && mark.from >= closing.from ? { from: closing.from, to: link.to } : null;
}

/** The marks that end (-1) or begin (1) at a position. */
function markBeside(state: EditorState, position: number, side: -1 | 1): { to: number; leads: 'in' | 'out' } | null {
  const mark = syntaxTree(state).resolveInner(position, side);
  const hidden = hiddenAround(state, mark);
  if (!hidden || (side < 0 ? hidden.to : hidden.from) !== position) return null;
  const opens = hidden.from === mark.parent?.from;
  return side < 0 ? { to: hidden.from, leads: opens ? 'out' : 'in' } : { to: hidden.to, leads: opens ? 'in' : 'out' };
}

/** Where the marks within a line are over that end (-1) or begin (1) at a position. To a reader, both are one place. */
export function beyondMarks(state: EditorState, position: number, side: -1 | 1): number {
  const mark = markBeside(state, position, side);
  return mark ? beyondMarks(state, mark.to, side) : position;
}

/** A place at the inner edge of links and bold words leads out of them. */
export function outsideMarks(state: EditorState, position: number): number {
  const mark = [markBeside(state, position, 1), markBeside(state, position, -1)].find(
    (beside) => beside?.leads === 'out',
  );
  return mark ? outsideMarks(state, mark.to) : position;
}

/** Where the text of a line ends, before the name that links know the line by, and the marks that close a heading. */
export function textEnd(state: EditorState, line: Line): number {
  const { to } = writtenLine(state.doc, line);
  const mark = syntaxTree(state).resolveInner(to, -1);
  if (mark.name !== markdownNodeNames.blockId && mark.name !== 'HeaderMark') return to;
  const text = line.text.slice(0, mark.from - line.from).trimEnd();
  return text ? line.from + text.length : to;
}
