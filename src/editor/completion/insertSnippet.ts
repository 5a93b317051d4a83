import type { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { randomShortId } from '../../shared/randomId';
import { patchUserState, userState } from '../../state/userState';
import { insertEdit } from '../format/commandEdit';
import { inlineMarkEdit } from '../format/inlineMarks';
import { newColumn } from '../setup/tableRows';
import { writtenLine } from '../text/invisibleCharacters';
import type { TextRange } from '../text/lineRanges';
import { openingMarks } from '../text/openingMarks';
import type { SlashItem } from './slashItems';

/** Where something is inserted: at the caret for null, at a position, or in place of a range. */
export type InsertTarget = number | TextRange | null;

/** How many items of the slash menu are remembered. */
const insertRecentsLimit = 6;

function placeOf({ selection }: EditorState, target: InsertTarget): TextRange {
  if (target !== null && typeof target !== 'number') return target;
  const at = target ?? selection.main.head;
  return { from: at, to: at };
}

/**
 * The line ends between a block and what follows. Tables, HTML and quotes take in a line right below them, and items any
 * but another item.
 */
function lineEndsAfter(state: EditorState, block: string, end: number): string {
  const { doc } = state;
  const line = doc.lineAt(end);
  const isCut = doc.sliceString(end, line.to).trim() !== '';
  if (isCut ? !/\S$/.test(block) : line.number === doc.lines) return '';
  const below = isCut ? line : doc.line(line.number + 1);
  const takesIn = /^[|<>]/.test(block) || (/^(?:-|1\.) /.test(block) && !openingMarks(state, below));
  return (isCut ? '\n' : '') + (takesIn && below.text.trim() !== '' ? '\n' : '');
}

/** Inserts a text and puts the caret at `caretOffset` in it. A `block` gets lines of its own. */
function insertText(
  view: EditorView,
  text: string,
  caretOffset: number,
  target: InsertTarget,
  block: boolean,
): boolean {
  const { doc } = view.state;
  const { from, to } = placeOf(view.state, target);
  const isWritten = (start: number, end: number) => block && doc.sliceString(start, end).trim() !== '';
  const { from: start } = doc.lineAt(from);
  // Right below words, a rule would make a heading of them.
  const isUnderWords = text.startsWith('---') && isWritten(doc.lineAt(Math.max(0, start - 1)).from, from);
  const before = (isWritten(start, from) ? '\n' : '') + (isUnderWords ? '\n' : '');
  const after = block ? lineEndsAfter(view.state, text, to) : '';
  view.dispatch({
    changes: { from, to, insert: before + text + after },
    selection: { anchor: from + before.length + caretOffset },
    ...insertEdit,
  });
  view.focus();
  return true;
}

/** Inserts an item of the slash menu. `pickedPath` is the file that was chosen for an item that needs one. */
export function insertSnippet(
  view: EditorView,
  item: SlashItem,
  target: InsertTarget = null,
  pickedPath: string | null = null,
): boolean {
  const place = placeOf(view.state, target);
  if (item.mark) return insertMark(view, item.mark, place);
  if (item.action === 'footnote') return insertFootnote(view, place);
  if (item.action === 'blockId') return insertBlockId(view, place);
  const { text, caret } = item.needs ? withPath(item, pickedPath ?? '') : item;
  insertText(view, text, caret, place, item.block === true);
  const { head } = view.state.selection.main;
  // The first thing written is the name of the column.
  if (text.startsWith(newColumn, caret)) view.dispatch({ selection: { anchor: head, head: head + newColumn.length } });
  return true;
}

function withPath({ text, caret }: SlashItem, path: string): { readonly text: string; readonly caret: number } {
  const at = text.indexOf('{}');
  if (at < 0) return { text, caret };
  return { text: text.slice(0, at) + path + text.slice(at + 2), caret: caret < at ? caret : caret + path.length - 2 };
}

/** Both steps are one edit, and so one undo brings the typed command back. */
function insertMark(view: EditorView, mark: string, { from, to }: TextRange): boolean {
  const removal = { changes: { from, to } };
  const edit = inlineMarkEdit(view.state.update(removal).state, mark);
  view.dispatch(removal, { ...edit, sequential: true });
  return true;
}

function nextFootnoteNumber(text: string): number {
  let largest = 0;
  for (const [, number] of text.matchAll(/\[\^(\d+)\]/g)) largest = Math.max(largest, Number(number));
  return largest + 1;
}

/** A reference here, and at the end of the note the line that says what it refers to, with the caret in it. */
function insertFootnote(view: EditorView, place: TextRange): boolean {
  const { state } = view;
  const label = `[^${nextFootnoteNumber(state.doc.toString())}]`;
  const changes = state.changes([
    { ...place, insert: label },
    { from: state.doc.length, insert: `\n\n${label}: ` },
  ]);
  view.dispatch({ changes, selection: { anchor: changes.newLength }, ...insertEdit });
  view.focus();
  return true;
}

/** Names the line, so that links can lead to it. */
function insertBlockId(view: EditorView, place: TextRange): boolean {
  const { state } = view;
  const { to: end } = writtenLine(state.doc, state.doc.lineAt(place.to));
  const changes = state.changes([place, { from: end, insert: ` ^${randomShortId()}` }]);
  view.dispatch({ changes, selection: { anchor: changes.mapPos(end, 1) }, ...insertEdit });
  view.focus();
  return true;
}

/** Remembers an item of the slash menu as the one used last. */
export function rememberInsertRecent(id: string): void {
  const others = userState().insertRecents.filter((recent) => recent !== id);
  patchUserState({ insertRecents: [id, ...others].slice(0, insertRecentsLimit) });
}
