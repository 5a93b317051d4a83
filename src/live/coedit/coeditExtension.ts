import type { Extension } from '@codemirror/state';
import { ViewPlugin } from '@codemirror/view';
import { addNoteExtension } from '../../editor/noteEditor/noteExtensions';
import { coeditCompartment } from './coeditCompartment';
import { registerCoeditView, startSessions, unregisterCoeditView } from './sessions';

/** Lets others write in the editor of a note whenever that note lies in a live room. */
function coeditExtension(path: string): Extension {
  const membership = ViewPlugin.define((view) => {
    registerCoeditView(view, path);
    return { destroy: () => unregisterCoeditView(view) };
  });
  return [coeditCompartment.of([]), membership];
}

/** Called once by the start-up list. */
export function startCoediting(): void {
  startSessions();
  addNoteExtension(coeditExtension, { inEmbeds: false });
}
