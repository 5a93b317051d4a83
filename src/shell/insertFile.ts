import { insertFileItem } from '../editor/completion/slashCompletion';
import { slashItems } from '../editor/completion/slashItems';
import { ensureBodyCaret } from '../editor/title/bodyCaret';
import { writtenEditorView } from '../editor/writtenEditor';

/** Inserts a link to a file at the caret of the open text, or the picture itself. False when that can't be. */
export function insertFile(path: string, isImage: boolean): boolean {
  const view = writtenEditorView();
  const item = slashItems.find(({ id }) => id === (isImage ? 'image' : 'filelink'));
  return !!view && !!item && ensureBodyCaret(view) && insertFileItem(view, item, path);
}
