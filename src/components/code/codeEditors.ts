import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { errorText } from '../../bridge/hostErrors';
import { autosaveSession } from '../../editor/autosave/autosave';
import { openText } from '../../editor/autosave/openText';
import { codeExtensions } from '../../editor/code/codeExtensions';
import { languageForPath } from '../../editor/code/codeLanguages';
import { keepMine, keepTheirs } from '../../editor/keepMine';
import { createEditor, type EditorHandle } from '../../editor/setup/createEditor';
import { leaves, setLeafDirty } from '../../state/leaves';
import { bumpArtifactRevisions } from '../../state/vault/artifactRevisions';
import type { OtherVersion } from '../notePane/ConflictBanner';

/** An open code file. It outlives the pane that shows it. */
export interface CodeEditor {
  readonly handle: EditorHandle;
  readonly path: string;
  readonly isDirty: ReadonlySignal<boolean>;
  /** Set while the file's version and the editor's are in conflict. */
  readonly other: Signal<OtherVersion | null>;
}

/** By mount id: the id of a leaf, perhaps followed by ":" and more. */
const codeEditorCache = new Map<string, CodeEditor>();

/** Puts the editor of a file into a pane: the one that the leaf had, with caret and undo history, or a new one. */
export function attachCodeEditor(mountId: string, path: string, parent: HTMLElement): CodeEditor {
  const kept = codeEditorCache.get(mountId);
  if (kept?.path === path) {
    parent.append(kept.handle.view.dom);
    kept.handle.view.requestMeasure();
    return kept;
  }
  closeCodeEditor(mountId);
  const editor = openCodeEditor(mountId, path, parent);
  codeEditorCache.set(mountId, editor);
  return editor;
}

/** Takes the editor out of its pane, and ends it when its leaf was closed. */
export function detachCodeEditor(mountId: string): void {
  const [leafId = ''] = mountId.split(':', 1);
  if (leaves.peek().has(leafId)) codeEditorCache.get(mountId)?.handle.view.dom.remove();
  else closeCodeEditor(mountId);
}

function closeCodeEditor(mountId: string): void {
  codeEditorCache.get(mountId)?.handle.destroy();
  codeEditorCache.delete(mountId);
}

function openCodeEditor(mountId: string, path: string, parent: HTMLElement): CodeEditor {
  const opened = openText(path);
  let { hash } = opened.base;
  const isDirty = signal(false);
  const other = signal<OtherVersion | null>(null);
  const autosave = autosaveSession({
    path,
    opened,
    onDirty(dirty) {
      isDirty.value = dirty;
      setLeafDirty(mountId, dirty);
    },
    onSaved(saved) {
      hash = saved;
      other.value = null;
      bumpArtifactRevisions(path);
    },
    onConflict(theirs) {
      other.value = outcomeOf(() => keepTheirs(handle.view, path, theirs, hash));
    },
  });
  const handle = createEditor({
    doc: opened.text,
    editable: true,
    language: languageForPath(path),
    extensions: [codeExtensions(), autosave],
    parent,
  });
  return { handle, path, isDirty, other };
}

function outcomeOf(copy: () => string): OtherVersion {
  try {
    return { copy: copy() };
  } catch (error) {
    return { failure: errorText(error) };
  }
}

/** Puts the editor's version over the file. */
export function decideForMine({ handle, other }: CodeEditor): void {
  other.value = null;
  try {
    keepMine(handle.view);
  } catch (error) {
    other.value = { failure: errorText(error) };
  }
}
