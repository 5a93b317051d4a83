import { redo, undo } from '@codemirror/commands';
import { Facet } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';

/** Each answers whether there was a step to take. */
export interface SharedHistory {
  undo(): boolean;
  redo(): boolean;
}

/** The history that undoes in place of the editor's own while several people write. */
export const sharedHistory = Facet.define<SharedHistory, SharedHistory | undefined>({ combine: ([first]) => first });

const ownHistory = { undo, redo };

/** Undoes or redoes in whichever history the editor has. */
export function stepHistory(view: EditorView, step: keyof SharedHistory): boolean {
  const shared = view.state.facet(sharedHistory);
  return shared ? !view.state.readOnly && shared[step]() : ownHistory[step](view);
}
