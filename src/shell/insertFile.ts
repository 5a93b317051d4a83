import { slashItems } from '../editor/completion/slashItems';
import { currentEditorView } from '../editor/currentEditor';
import { insertSnippet } from '../editor/format/insertSnippet';
import { ensureBodyCaret } from '../editor/noteEditor/bodyCaret';

/** Inserts a link to a file at the caret of the open text, or the picture itself. False when that can't be. */
export function insertFile(path: string, isImage: boolean): boolean {
  const view = currentEditorView();
  const item = slashItems.find(({ id }) => id === (isImage ? 'image' : 'filelink'));
  return !!view && !!item && ensureBodyCaret(view) && insertSnippet(view, item, null, path);
}
