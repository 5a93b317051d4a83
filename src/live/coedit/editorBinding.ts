import { Transaction } from '@codemirror/state';
import { type EditorView, keymap } from '@codemirror/view';
import { yCollab, yUndoManagerKeymap } from 'y-codemirror.next';
import { type CoeditHooks, setCollabBinding } from '../../editor/autosave/coeditHooks';
import { localHistoryExtensions } from '../../editor/setup/baseExtensions';
import { historyCompartment } from '../../editor/setup/compartments';
import { setDocHandler } from '../../editor/setup/setDocHandler';
import { sharedHistory } from '../../editor/setup/sharedHistory';
import { diffWords } from '../../shared/text/lineDiff';
import { coeditCompartment } from './coeditCompartment';
import { enterBehindOthers } from './enterBehindOthers';
import { peerCursorsExtension } from './peerCarets';
import type { SharedNote } from './SharedNote';

/** Gives an editor the shared text, the others' carets, and an undo that takes back only what was typed here. */
export function bindEditor(view: EditorView, note: SharedNote, hooks: CoeditHooks): void {
  const { text, awareness, undo, write } = note;
  // Else the document that it was bound to before would take the changes for typing.
  view.dispatch({ effects: coeditCompartment.reconfigure([]) });
  const changes = diffWords(view.state.doc.toString(), text.toString());
  if (changes.length > 0) view.dispatch({ changes, filter: false, annotations: Transaction.addToHistory.of(false) });
  const binding = [
    yCollab(text, null, { undoManager: undo }),
    enterBehindOthers,
    peerCursorsExtension(awareness, text),
    keymap.of(yUndoManagerKeymap),
    sharedHistory.of({ undo: () => undo.undo() !== null, redo: () => undo.redo() !== null }),
  ];
  view.dispatch({ effects: [coeditCompartment.reconfigure(binding), historyCompartment.reconfigure([])] });
  setCollabBinding(view, hooks);
  setDocHandler(view, write);
}

/** Unbinds an editor from the shared text. Without `restore` it is left as it is: never bound, or being destroyed. */
export function unbindEditor(view: EditorView, restore: boolean): void {
  setCollabBinding(view, null);
  setDocHandler(view, null);
  if (!restore) return;
  view.dispatch({
    effects: [coeditCompartment.reconfigure([]), historyCompartment.reconfigure(localHistoryExtensions())],
  });
}
