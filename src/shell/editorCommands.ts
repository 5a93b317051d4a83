import { indentLess, indentMore, redo, undo } from '@codemirror/commands';
import { openSearchPanel } from '@codemirror/search';
import type { EditorView } from '@codemirror/view';
import { currentEditorView } from '../editor/currentEditor';

/** What the host's edit bar can do, by name. Each answers whether it did anything. */
const editorCommands: ReadonlyMap<string, (view: EditorView) => boolean> = new Map([
  ['undo', undo],
  ['redo', redo],
  ['find', find],
  ['indent', indentMore],
  ['outdent', indentLess],
]);

/** Runs a command on the open text. False without one; an unknown name fails. */
export function command(name: string): boolean {
  const view = currentEditorView();
  if (!view) return false;
  const run = editorCommands.get(name);
  if (!run) throw new Error(`orvuContent.command: no ${name} command`);
  return run(view);
}

function find(view: EditorView): boolean {
  const isOpen = openSearchPanel(view);
  // The panel stands over the text, and the page around it may be scrolled far down.
  view.dom.querySelector('.cm-panels-top')?.scrollIntoView({ block: 'nearest' });
  return isOpen;
}
