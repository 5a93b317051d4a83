import { syntaxTree } from '@codemirror/language';
import { type ChangeSpec, EditorSelection, type EditorState, type SelectionRange } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';
import { noteParser, type SyntaxNode } from '../dialect/noteParser';
import type { TextRange } from '../text/lineRanges';

interface CaretEdit {
  readonly changes: ChangeSpec;
  readonly range: SelectionRange;
}

/** Of "***" behind words, the first "*" may close them alone: that comes first. */
const nodeOfMark: Readonly<Record<string, string>> = {
  '*': 'Emphasis',
  '**': 'StrongEmphasis',
  '~~': 'Strikethrough',
  '`': 'InlineCode',
  '==': markdownNodeNames.highlight,
};

/** All marks that come in pairs. */
export const pairedMarks: readonly string[] = Object.keys(nodeOfMark);

/** The marks of all pairs of a kind that lie in a range. */
export function marksIn(state: EditorState, { from, to }: TextRange, mark: string): TextRange[] {
  const marks: TextRange[] = [];
  syntaxTree(state).iterate({
    from,
    to,
    enter({ name, node }) {
      const { firstChild: opening, lastChild: closing } = node;
      const isWhole = name === nodeOfMark[mark] && node.from >= from && node.to <= to;
      if (isWhole && opening && closing) marks.push(opening, closing);
    },
  });
  return marks;
}

/** Where the paragraph, heading or cell begins that a position is in. */
function textStart(state: EditorState, position: number): number {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(position, -1);
  while (node && node.name !== 'TableCell' && !node.type.is('LeafBlock')) node = node.parent;
  return node?.from ?? state.doc.lineAt(position).from;
}

/** How often a character stands in a row, from a position on (1) or back (-1). */
function runLength(state: EditorState, position: number, character: string, side: 1 | -1): number {
  const first = side > 0 ? position : position - 1;
  let count = 0;
  while (state.sliceDoc(first + side * count, first + side * count + 1) === character) count += 1;
  return count;
}

/**
 * Whether the marks at the caret close words of this kind that end at `wordsEnd`. The note's own tree can't tell: with a
 * blank before its closing mark, "**milk **" isn't bold yet. `letter` stands for one that is still to be written.
 */
function closesWords(state: EditorState, wordsEnd: number, caret: number, mark: string, letter = ''): boolean {
  const words = state.sliceDoc(textStart(state, wordsEnd), wordsEnd) + letter;
  const character = mark.charAt(0);
  const tree = noteParser.parse(words + character.repeat(runLength(state, caret, character, 1)));
  for (let node: SyntaxNode | null = tree.resolveInner(words.length, 1); node; node = node.parent) {
    if (node.name === nodeOfMark[mark] && node.from < words.length) return true;
  }
  return false;
}

/** Whether a mark stands right before a position. The inner asterisks of "**" and "**" are no pair of their own. */
export function followsOpeningMark(state: EditorState, position: number, mark: string): boolean {
  const count = runLength(state, position, mark.charAt(0), -1);
  return mark === '*' ? count % 2 === 1 : count >= mark.length;
}

/** Whether the note's tree takes the character at a position for a part of some mark. */
function isMark(state: EditorState, position: number): boolean {
  return syntaxTree(state).resolveInner(position, 1).name.endsWith('Mark');
}

/**
 * Ends a pair whose text begins with a blank: "** milk**" is no bold text until the blank stands outside. Null where the
 * mark at the caret closes no such pair.
 */
function endLoosePair(state: EditorState, caret: number, mark: string): CaretEdit | null {
  const line = state.doc.lineAt(caret);
  const offset = line.text.slice(0, caret - line.from).lastIndexOf(mark);
  const from = line.from + offset;
  if (state.sliceDoc(caret, caret + mark.length) !== mark) return null;
  if (offset < 0 || isMark(state, from) || isMark(state, caret)) return null;
  const start = from + mark.length;
  const [, before, words, after] = /^([ \t]+)(.*?)([ \t]*)$/.exec(state.sliceDoc(start, caret)) ?? [];
  if (!before || !followsOpeningMark(state, start, mark)) return null;
  const insert = before + (words && mark + words + mark) + after;
  return { changes: { from, to: caret + mark.length, insert }, range: EditorSelection.cursor(from + insert.length) };
}

/** Steps out of a mark that closes right behind the caret, and takes blanks along. Null where none of this kind does. */
function stepOut(state: EditorState, caret: number, mark: string): CaretEdit | null {
  const end = caret + mark.length;
  const line = state.doc.lineAt(caret);
  const wordsEnd = line.from + line.text.slice(0, caret - line.from).trimEnd().length;
  if (state.sliceDoc(caret, end) !== mark || !closesWords(state, wordsEnd, caret, mark)) return null;
  const blanks = [
    { from: wordsEnd, to: caret },
    { from: end, insert: state.sliceDoc(wordsEnd, caret) },
  ];
  return { changes: blanks, range: EditorSelection.cursor(end) };
}

/** Takes a pair away that holds nothing. */
function dropPair(state: EditorState, caret: number, mark: string): CaretEdit | null {
  const [from, end] = [caret - mark.length, caret + mark.length];
  if (state.sliceDoc(caret, end) !== mark || !followsOpeningMark(state, caret, mark)) return null;
  return { changes: { from, to: end }, range: EditorSelection.cursor(from) };
}

/**
 * What a mark does at a caret. Before the closing mark of its kind the caret steps out, and takes blanks along; an empty
 * pair goes; anywhere else it makes a pair to write in.
 */
export function markAtCaret(state: EditorState, caret: number, mark: string): CaretEdit {
  const pair = { changes: { from: caret, insert: mark + mark }, range: EditorSelection.cursor(caret + mark.length) };
  return stepOut(state, caret, mark) ?? dropPair(state, caret, mark) ?? endLoosePair(state, caret, mark) ?? pair;
}

/** Marks where words end. Those before a letter begin some, as in "*.js and *.ts", and so does one between blank and sign. */
const closingMarks = /(?<=\S)[*~`=]+(?![*~`=\p{L}\p{N}])|(?<=\s)[*~`=]+(?!\S)/uy;

/** Enter ends what is being written in marks, which would be text on two lines: the caret steps out, and empty pairs go. */
export function endMarks(view: EditorView): boolean {
  const { state } = view;
  const { main, ranges } = state.selection;
  const { from, text } = state.doc.lineAt(main.head);
  closingMarks.lastIndex = main.head - from;
  if (state.readOnly || !main.empty || ranges.length > 1 || !closingMarks.test(text)) return false;
  for (const mark of pairedMarks) {
    const isEmpty = closesWords(state, main.head, main.head, mark, 'a');
    const edit = stepOut(state, main.head, mark) ?? (isEmpty ? dropPair(state, main.head, mark) : null);
    if (!edit) continue;
    view.dispatch({ changes: edit.changes, selection: edit.range, userEvent: 'input' });
    return endMarks(view);
  }
  return false;
}
