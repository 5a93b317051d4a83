import { type ChangeSpec, EditorSelection, type EditorState, type TransactionSpec } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { lineStartsInRange, type TextRange } from '../text/lineRanges';
import { openingMarks } from '../text/openingMarks';
import { formatEdit } from './commandEdit';
import { followsOpeningMark, markAtCaret, marksIn, pairedMarks } from './markAtCaret';

/** What `toggleInlineMark` does to a text, as an edit of it. */
export function inlineMarkEdit(state: EditorState, mark: string): TransactionSpec {
  const { length } = mark;
  const edit = state.changeByRange((selected) => {
    if (selected.empty) return markAtCaret(state, selected.head, mark);
    if (isOverPairs(state, selected, mark)) return markLines(state, selected, mark);

    const words = wordsOf(state, selected);
    const inner = marksIn(state, words, mark);
    const text = state.sliceDoc(words.from, words.to);
    const isMarked = text.length >= 2 * length && text.startsWith(mark) && text.endsWith(mark) && inner.length <= 2;
    const outside = isMarked ? { from: words.from + length, to: words.to - length } : markedAround(state, words, mark);
    const edits = outside
      ? around(outside.from - length, outside.to, length)
      : [{ from: words.from, insert: mark }, ...inner, { from: words.to, insert: mark }];
    const changes = state.changes(edits);
    const [start, end] = [changes.mapPos(words.from, 1), changes.mapPos(words.to, -1)];
    const isForward = selected.anchor < selected.head;
    return { changes, range: isForward ? EditorSelection.range(start, end) : EditorSelection.range(end, start) };
  });
  return { ...edit, ...formatEdit };
}

/** A selection without the mark of its item and the blanks at its ends: "**milk **" would be no bold text. */
function wordsOf(state: EditorState, { from, to }: TextRange): TextRange {
  const text = state.sliceDoc(Math.max(from, openingMarks(state, state.doc.lineAt(from))?.text ?? 0), to);
  const start = to - text.trimStart().length;
  return text.trim() === '' ? { from, to } : { from: start, to: start + text.trim().length };
}

/** The range up to the marks of a kind that stand around it, maybe behind others, as in "**==words==**". */
function markedAround(state: EditorState, { from, to }: TextRange, mark: string): TextRange | null {
  const isAround = (other: string) =>
    followsOpeningMark(state, from, other) && state.sliceDoc(to, to + other.length) === other;
  if (isAround(mark)) return { from, to };
  const between = pairedMarks.find((other) => other.charAt(0) !== mark.charAt(0) && isAround(other));
  return between ? markedAround(state, { from: from - between.length, to: to + between.length }, mark) : null;
}

/** Whether a range is more than one pair can hold: none reaches over a blank line or an item, and a highlight over no line. */
function isOverPairs(state: EditorState, { from, to }: TextRange, mark: string): boolean {
  const [, ...further] = lineStartsInRange(state.doc, from, to);
  return further.some((lineStart) => {
    const line = state.doc.lineAt(lineStart);
    return mark === '==' || line.text.trim() === '' || openingMarks(state, line) !== null;
  });
}

/** Each line gets marks of its own. Where all have them, all lose them. */
function markLines(state: EditorState, { from, to }: TextRange, mark: string) {
  const { length } = mark;
  const pieces = lineStartsInRange(state.doc, from, to).flatMap((lineStart) => {
    const line = state.doc.lineAt(lineStart);
    const start = Math.max(from, openingMarks(state, line)?.text ?? line.from);
    const text = state.sliceDoc(start, Math.min(to, line.to)).trimEnd();
    // Behind all of its marks.
    const words = start + (/^(.)\1*/.exec(text)?.[0].length ?? 0);
    const isMarked = text.length > 2 * length && followsOpeningMark(state, words, mark) && text.endsWith(mark);
    return text.trim() === '' ? [] : { start, end: start + text.length, isMarked };
  });
  const isOver = pieces.every(({ isMarked }) => isMarked);
  const changes = state.changes(
    pieces.flatMap(({ start, end, isMarked }): ChangeSpec[] => {
      if (isOver) return around(start, end - length, length);
      return isMarked
        ? []
        : [
            { from: start, insert: mark },
            { from: end, insert: mark },
          ];
    }),
  );
  return { changes, range: EditorSelection.range(changes.mapPos(from, -1), changes.mapPos(to, 1)) };
}

/** Takes away two pieces of this length. */
function around(first: number, second: number, length: number): { from: number; to: number }[] {
  return [
    { from: first, to: first + length },
    { from: second, to: second + length },
  ];
}

/** A phone's handles may leave out one mark of a pair. Selected by a command, words have both, as by keys or a mouse. */
function selectPairs(view: EditorView): void {
  const { selection } = view.state;
  if (!selection.main.empty) view.dispatch({ selection, scrollIntoView: true, userEvent: 'select' });
}

/**
 * Puts a mark such as "**" around each selection, or takes it away where it stands already. At a caret it makes a pair to
 * write in, or ends the one that is being written.
 */
export function toggleInlineMark(view: EditorView, mark: string): boolean {
  selectPairs(view);
  view.dispatch(inlineMarkEdit(view.state, mark));
  return true;
}

/** Makes each selection the target of a link. */
export function wrapInWikilink(view: EditorView): boolean {
  selectPairs(view);
  const edit = view.state.changeByRange(({ from, to, anchor, head }) => ({
    changes: [
      { from, insert: '[[' },
      { from: to, insert: ']]' },
    ],
    range: EditorSelection.range(anchor + 2, head + 2),
  }));
  view.dispatch({ ...edit, ...formatEdit });
  return true;
}
