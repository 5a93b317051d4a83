import { computed, effect, untracked } from '@preact/signals';
import { windowOwnerOf } from '../../bridge/desktop/windowInfo';
import { sendHostEvent } from '../../bridge/hostCall';
import { errorText } from '../../bridge/hostErrors';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import type { AutosaveOptions } from '../../editor/autosave/AutosaveSession';
import { setEditorFrozen } from '../../editor/autosave/autosave';
import { type OpenedText, openNewText, openText } from '../../editor/autosave/openText';
import { setCurrentNoteEditor } from '../../editor/currentEditor';
import { keepTheirs } from '../../editor/keepMine';
import { noteExtensions, typingAttributes } from '../../editor/noteEditor/noteExtensions';
import { revealPendingOffset } from '../../editor/noteEditor/revealOffset';
import { readScrollMemory, restoreScrollPosition } from '../../editor/noteEditor/scrollMemory';
import { editableCompartment, spellcheckCompartment } from '../../editor/setup/compartments';
import { createEditor, editableExtensions } from '../../editor/setup/createEditor';
import { leaves, setLeafDirty } from '../../state/leaves';
import { preferences } from '../../state/settings/preferences';
import { renderedHtmlCache } from '../../state/vault/renderedNotes';
import { invalidateSchema } from '../../state/vault/revisions';

interface OpenNote {
  readonly leafId: string;
  readonly path: string;
  /** A folder's own note need not be there: the first save makes it. */
  readonly isFolderPage: boolean;
  /** What `viewState` answered when the note was left. */
  readonly initialView: unknown;
  readonly scroller: HTMLElement;
  readonly parent: HTMLElement;
}

/** Opens the editor of the note that is on the screen. Fails with the host's text when the note can't be read. */
export function openNoteEditor({ leafId, path, isFolderPage, initialView, scroller, parent }: OpenNote): () => void {
  const opened = isFolderPage ? openFolderNote(path) : openText(path);
  let { hash } = opened.base;
  const autosave: AutosaveOptions = {
    path,
    opened,
    onDirty: (dirty) => setLeafDirty(leafId, dirty),
    onSaved(saved) {
      hash = saved;
      renderedHtmlCache.delete(path);
      invalidateSchema();
      sendHostEvent('saved', { path, hash });
    },
    onCreated: refreshTree,
    onConflict(theirs) {
      try {
        sendHostEvent('conflict', { path, sidecar: keepTheirs(handle.view, path, theirs, hash) });
      } catch (error) {
        sendHostEvent('error', { message: errorText(error) });
      }
    },
  };
  const handle = createEditor({ doc: opened.text, editable: false, extensions: noteExtensions(autosave), parent });
  const { view } = handle;
  setCurrentNoteEditor({ handle, path, scroller });

  const endings = [
    follow(
      () => windowOwnerOf(path) !== null,
      (frozen) => setEditorFrozen(view, frozen),
    ),
    follow(
      () => windowOwnerOf(path) === null && leaves.value.get(leafId)?.mode !== 'read',
      (editable) => view.dispatch({ effects: editableCompartment.reconfigure(editableExtensions(editable)) }),
    ),
    follow(
      () => preferences.value.spellcheck,
      (on) => view.dispatch({ effects: spellcheckCompartment.reconfigure(typingAttributes(on)) }),
    ),
    onVaultChanges((events) => {
      if (events.some((event) => event.path === path)) invalidateSchema();
    }),
  ];
  const memory = readScrollMemory(initialView);
  if (memory) endings.push(restoreScrollPosition(view, scroller, memory));
  revealPendingOffset(path, view);

  return () => {
    for (const end of endings) end();
    setCurrentNoteEditor(null);
    handle.destroy();
  };
}

function openFolderNote(path: string): OpenedText {
  try {
    return openText(path);
  } catch (error) {
    if (vaultStore().exists(path)) throw error;
    return openNewText(path);
  }
}

/** Applies a value now and whenever it has changed. An editor can't be changed while it is telling of a change itself. */
function follow(read: () => boolean, apply: (value: boolean) => void): () => void {
  const value = computed(read);
  return effect(() => {
    const current = value.value;
    untracked(() => apply(current));
  });
}
