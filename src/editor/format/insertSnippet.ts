import type { EditorView } from '@codemirror/view';
import type { SlashItem } from '../completion/slashItems';

/** Where something is inserted: at the caret for null, at a position, or in place of a range. */
export type InsertTarget = number | { readonly from: number; readonly to: number } | null;

/** Inserts a text and puts the caret at `caretOffset` in it. A `block` gets lines of its own. */
export function insertText(
  _view: EditorView,
  _text: string,
  _caretOffset: number,
  _target: InsertTarget,
  _block: boolean,
): boolean {
  return true;
}

/** Inserts an item of the slash menu. `pickedPath` is the file that was chosen for an item that needs one. */
export function insertSnippet(
  _view: EditorView,
  _item: SlashItem,
  _target: InsertTarget = null,
  _pickedPath: string | null = null,
): boolean {
  return true;
}

/** Remembers an item of the slash menu as the one used last. */
export function rememberInsertRecent(_id: string): void {}
