import { type ChangeSpec, EditorSelection, type EditorState, type TransactionSpec } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { lineStartsInRange, type TextRange } from '../text/lineRanges';
import { openingMarks } from '../text/openingMarks';
import { formatEdit } from './commandEdit';
import { followsOpeningMark, markAtCaret } from './markAtCaret';

/** What `toggleInlineMark` does to a text, as an edit of it. */
export function inlineMarkEdit(state: EditorState, mark: string): TransactionSpec {
  const { length } = mark;
  const edit = state.changeByRange(({ from, to, empty, anchor, head }) => {
    /** The range with both ends moved. */
    const moved = (by: number) => EditorSelection.range(anchor + by, head + by);
    if (empty) return markAtCaret(state, from, mark);

    const text = state.sliceDoc(from, to);
    if (isOverBlocks(state, { from, to })) return markLines(state, { from, to }, mark);
    if (text.length >= 2 * length && text.startsWith(mark) && text.endsWith(mark)) {
      const start = from;
      const end = to - 2 * length;
      const range = anchor < head ? EditorSelection.range(start, end) : EditorSelection.range(end, start);
      return { changes: around(from, to - length, length), range };
    }
    if (followsOpeningMark(state, from, mark) && state.sliceDoc(to, to + length) === mark) {
      return { changes: around(from - length, to, length), range: moved(-length) };
    }
    return {
      changes: [
        { from, insert: mark },
        { from: to, insert: mark },
      ],
      range: moved(length),
    };
  });
  return { ...edit, ...formatEdit };
}

/** Whether a range goes on behind a blank line, or in another item or quote. */
function isOverBlocks(state: EditorState, { from, to }: TextRange): boolean {
  const [, ...further] = lineStartsInRange(state.doc, from, to);
  return further.some((lineStart) => {
    const line = state.doc.lineAt(lineStart);
    return line.text.trim() === '' || openingMarks(state, line) !== null;
  });
}

/** No mark reaches over a paragraph or an item: each line gets its own. Where all have it, all lose it. */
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

/**
 * Puts a mark such as "**" around each selection, or takes it away where it stands already. At a caret it makes a pair to
 * write in, or ends the one that is being written.
 */
export function toggleInlineMark(view: EditorView, mark: string): boolean {
  view.dispatch(inlineMarkEdit(view.state, mark));
  return true;
}

/** Makes each selection the target of a link. */
export function wrapInWikilink(view: EditorView): boolean {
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
