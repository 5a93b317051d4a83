import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { errorText } from '../../bridge/hostErrors';
import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import type { AutosaveOptions, SavingTrouble } from '../../editor/autosave/AutosaveSession';
import { flushEditor, resumeEditor } from '../../editor/autosave/autosave';
import { keepMine, keepTheirs, type OtherVersion } from '../../editor/autosave/keepMine';
import type { OpenedText } from '../../editor/autosave/openText';
import { createEditor, type EditorHandle, type EditorOptions } from '../../editor/setup/createEditor';
import { setLeafDirty } from '../../state/leaves';

/** The editor of an open file, with what its user has to know about saving. */
export interface FileEditor {
  readonly handle: EditorHandle;
  /** Follows the file when it is moved. */
  readonly path: ReadonlySignal<string>;
  readonly isDirty: ReadonlySignal<boolean>;
  /** Set while the file's version and the editor's are in conflict. */
  readonly other: Signal<OtherVersion | null>;
  /** Set while the text can't be saved. */
  readonly trouble: ReadonlySignal<SavingTrouble | null>;
  /** Saves for the last time. */
  readonly close: () => void;
}

interface OpenFile extends Pick<EditorOptions, 'language' | 'parent'> {
  readonly leafId: string;
  readonly path: string;
  readonly opened: OpenedText;
  readonly extensions: (autosave: AutosaveOptions) => EditorOptions['extensions'];
  readonly onSaved: (hash: string) => void;
  readonly onConflict?: (other: OtherVersion) => void;
}

/** Opens an editor that saves itself and tells the host whether it has. */
export function openFileEditor(file: OpenFile): FileEditor {
  const { leafId, opened, extensions, onSaved, onConflict, ...options } = file;
  let { hash } = opened.base;
  const path = signal(file.path);
  const isDirty = signal(false);
  const other = signal<OtherVersion | null>(null);
  const trouble = signal<SavingTrouble | null>(null);
  const autosave: AutosaveOptions = {
    get path() {
      return path.peek();
    },
    opened,
    onMoved(place) {
      path.value = place;
    },
    onDirty(dirty) {
      isDirty.value = dirty;
      setLeafDirty(leafId, dirty);
    },
    onSaved(saved) {
      hash = saved;
      other.value = null;
      trouble.value = null;
      onSaved(saved);
    },
    onTrouble(found) {
      if (!other.peek()) trouble.value = found;
    },
    onCreated: refreshTree,
    onConflict(theirs) {
      trouble.value = null;
      const outcome = keepTheirs(handle.view, path.peek(), theirs, hash);
      other.value = outcome;
      onConflict?.(outcome);
    },
  };
  const handle = createEditor({ doc: opened.text, editable: true, extensions: extensions(autosave), ...options });
  return { handle, path, isDirty, other, trouble, close: () => handle.destroy() };
}

/** Puts the editor's version over the file. */
export function resolveWithMine({ handle, other }: FileEditor): void {
  other.value = null;
  try {
    keepMine(handle.view);
  } catch (error) {
    other.value = { failure: errorText(error) };
  }
}

/** Tries once more to save. A file that was deleted is made again, though its text hasn't changed. */
export function saveAgain({ handle, path }: FileEditor): void {
  if (flushEditor(handle.view).status !== 'clean' || vaultStore().exists(path.peek())) return;
  resumeEditor(handle.view, { text: '', hash: '' });
  flushEditor(handle.view);
}
