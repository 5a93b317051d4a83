import type { EditorView } from '@codemirror/view';
import { type ReadonlySignal, signal } from '@preact/signals';
import type { EditorHandle } from './setup/createEditor';

/** The editor of the open note. */
export interface NoteEditor {
  readonly handle: EditorHandle;
  readonly path: string;
  /** What scrolls when the note does: the whole page of the note, its head included. */
  readonly scroller: HTMLElement;
}

const noteEditor = signal<NoteEditor | null>(null);
let codeEditor: EditorHandle | null = null;

/** There is one leaf, and so at most one of them. Set by the note pane. */
export const currentNoteEditor: ReadonlySignal<NoteEditor | null> = noteEditor;

export function setCurrentNoteEditor(editor: NoteEditor | null): void {
  noteEditor.value = editor;
}

/** Called by the code pane when its editor opens or closes. */
export function setCurrentCodeEditor(editor: EditorHandle | null): void {
  codeEditor = editor;
}

/** The editor of whatever text is open, a note or code. Editors inside a note don't count. */
export function currentEditorView(): EditorView | null {
  return (noteEditor.peek()?.handle ?? codeEditor)?.view ?? null;
}
