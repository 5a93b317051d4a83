import { redo, undo } from '@codemirror/commands';
import type { EditorView } from '@codemirror/view';
import { host } from './pageHost';
import { vaultStore } from '../../src/bridge/vaultStore';
import type { SaveResult } from '../../src/editor/autosave/AutosaveSession';
import { autosaveSession, flushEditor, resumeEditor, setEditorFrozen } from '../../src/editor/autosave/autosave';
import { sessionOf } from '../../src/editor/autosave/openSessions';
import { openNewText, openText } from '../../src/editor/autosave/openText';
import { createEditor, type EditorHandle } from '../../src/editor/setup/createEditor';

/** An editor of a file, for tests, with the least that every pane does around it. */
export class TestPane {
  /** Copies that the pane made of the disk's text. */
  readonly copies: string[] = [];
  readonly saved: string[] = [];
  readonly dirty: boolean[] = [];
  readonly #editor: EditorHandle;
  /** The disk's text of a conflict, as long as there is no copy of it. */
  #homeless: string | null = null;

  constructor(path: string) {
    const opened = host.files.exists(path) ? openText(path) : openNewText(path);
    this.#editor = createEditor({
      doc: opened.text,
      editable: true,
      parent: document.body,
      extensions: autosaveSession({
        path,
        opened,
        onDirty: (dirty) => this.dirty.push(dirty),
        onSaved: (hash) => this.saved.push(hash),
        onConflict: (theirs) => this.#keep(theirs),
      }),
    });
  }

  /** Where its file lies now. */
  get path(): string {
    return sessionOf(this.view)?.path ?? '';
  }

  get view(): EditorView {
    return this.#editor.view;
  }

  get text(): string {
    return this.view.state.sliceDoc();
  }

  /** As the keyboard would: in place of what stands between the two places. */
  type(text: string, from = this.text.length, to = from): void {
    this.view.dispatch({
      changes: { from, to, insert: text },
      selection: { anchor: from + text.length },
      userEvent: text ? 'input.type' : 'delete',
    });
  }

  undo(): boolean {
    return undo(this.view);
  }

  redo(): boolean {
    return redo(this.view);
  }

  leave(): void {
    this.view.contentDOM.dispatchEvent(new FocusEvent('blur'));
  }

  save(): SaveResult {
    return flushEditor(this.view);
  }

  /** The button of a conflict. The only other version isn't written over before there is a copy of it. */
  keepMine(): void {
    if (this.#homeless !== null) this.#keep(this.#homeless);
    if (this.#homeless !== null) return;
    resumeEditor(this.view);
    flushEditor(this.view);
  }

  freeze(frozen: boolean): void {
    setEditorFrozen(this.view, frozen);
  }

  close(): void {
    this.#editor.destroy();
  }

  #keep(theirs: string): void {
    this.#homeless = theirs;
    try {
      this.copies.push(vaultStore().conflictSidecar(this.path, theirs, '', 'external'));
      this.#homeless = null;
    } catch {
      // The banner stays.
    }
  }
}
