import { indentService, language } from '@codemirror/language';
import { countColumn, EditorSelection, EditorState, type Extension, type Text } from '@codemirror/state';
import { Decoration, type DecorationSet, Direction, EditorView, keymap } from '@codemirror/view';
import { decorateView } from '../text/decorateView';
import { endsWithReturn, hasByteOrderMark, splitsLineEnd } from '../text/invisibleCharacters';
import { visibleLines } from '../text/visibleLines';
import { repairEdits } from './repairEdits';

/*
 * A text keeps what its file has and nobody sees: the "\r" of Windows line ends and a byte-order mark. They stand in the
 * document, so a file that is opened and left alone stays the same to the byte. Whoever writes never meets them: a line
 * end is one thing, and the text begins at its first letter.
 */

const hiddenReturn = Decoration.replace({});

function hiddenReturns(view: EditorView): DecorationSet {
  const ends = [...visibleLines(view)].filter(({ text }) => text.endsWith('\r')).map(({ to }) => to);
  return Decoration.set(ends.map((end) => hiddenReturn.range(end - 1, end)));
}

const hideReturns = decorateView(hiddenReturns);

/** Where a caret goes that was meant for `position`. */
function caretPosition(doc: Text, position: number): number {
  if (position === 0) return hasByteOrderMark(doc) ? 1 : 0;
  return endsWithReturn(doc, position) && doc.lineAt(position).to === position ? position - 1 : position;
}

const keepCaretInText = EditorState.transactionFilter.of((tr) => {
  if (!tr.selection) return tr;
  const { ranges, mainIndex } = tr.selection;
  const moved = ranges.map((range) => {
    const anchor = caretPosition(tr.newDoc, range.anchor);
    const head = caretPosition(tr.newDoc, range.head);
    if (anchor === range.anchor && head === range.head) return range;
    return EditorSelection.range(anchor, head, range.goalColumn, undefined, range.assoc);
  });
  if (moved.every((range, i) => range === ranges[i])) return tr;
  return [tr, { selection: EditorSelection.create(moved, mainIndex), sequential: true }];
});

/** Forward from before a "\r" is the next line; CodeMirror alone would stop behind the "\r", and be sent back. */
function stepOverLineEnd(view: EditorView, event: KeyboardEvent): boolean {
  // Asking for the direction of a line forces a layout, which a letter must not wait for.
  if (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft') return false;
  const { doc, selection } = view.state;
  const { anchor, head, empty } = selection.main;
  const forward = view.textDirectionAt(head) === Direction.LTR ? 'ArrowRight' : 'ArrowLeft';
  if (event.key !== forward || event.metaKey || selection.ranges.length > 1) return false;
  if (!(empty || event.shiftKey) || !splitsLineEnd(doc, head + 1)) return false;
  const next = head + 2;
  view.dispatch({
    selection: { anchor: event.shiftKey ? anchor : next, head: next },
    scrollIntoView: true,
    userEvent: 'select',
  });
  return true;
}

/** A new line starts as far in as the one before it, where CodeMirror would count the "\r" of a blank line as a column. */
const indentLikeBlankLine = indentService.of(({ state }, position) => {
  const grammar = state.facet(language)?.name;
  if (grammar && grammar !== 'markdown') return undefined;
  const blanks = /^([ \t]*)\r$/.exec(state.doc.lineAt(position).text)?.[1];
  return blanks === undefined ? undefined : countColumn(blanks, state.tabSize);
});

/** Keeps the invisible characters of a file in the text and out of people's way. */
export function keepFileCharacters(): Extension {
  return [
    hideReturns,
    keepCaretInText,
    repairEdits,
    indentLikeBlankLine,
    keymap.of([{ any: stepOverLineEnd }]),
    EditorView.clipboardInputFilter.of((text) => text.replace(/\r\n?/g, '\n')),
    EditorView.clipboardOutputFilter.of((text) => text.replace(/\r(?=\n|$)/g, '')),
  ];
}
