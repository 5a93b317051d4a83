import type { Extension } from '@codemirror/state';
import { type EditorView, type PluginValue, ViewPlugin } from '@codemirror/view';
import { movedPath } from '../../bridge/paths';
import { addNoteExtension } from '../../editor/noteEditor/noteExtensions';
import { onPathMoved } from '../../state/files/pathMoves';
import { coeditCompartment } from './coeditCompartment';
import { registerCoeditView, unregisterCoeditView } from './sessions';

/** An editor follows its file when the page moves it, and so changes rooms. */
function register(view: EditorView, firstPath: string): PluginValue {
  let path = firstPath;
  registerCoeditView(view, path);
  const stopFollowing = onPathMoved((from, to) => {
    const moved = movedPath(path, from, to);
    if (moved === path) return;
    path = moved;
    unregisterCoeditView(view, false);
    registerCoeditView(view, path);
  });
  return {
    destroy() {
      stopFollowing();
      unregisterCoeditView(view, true);
    },
  };
}

/** Lets others write in the editor of a note whenever that note lies in a live room. */
function coeditExtension(path: string): Extension {
  return [coeditCompartment.of([]), ViewPlugin.define((view) => register(view, path))];
}

export function startCoediting(): void {
  addNoteExtension(coeditExtension, { inEmbeds: false });
}
