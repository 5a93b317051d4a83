import { EditorView } from '@codemirror/view';
import { computed, effect, untracked } from '@preact/signals';
import { windowOwnerOf } from '../../bridge/desktop/windowInfo';
import { sendHostEvent } from '../../bridge/hostCall';
import { readMeta } from '../../bridge/indexLookups';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { setEditorFrozen } from '../../editor/autosave/autosave';
import type { OtherVersion } from '../../editor/autosave/keepMine';
import { type OpenedText, openNewText, openText } from '../../editor/autosave/openText';
import { setCurrentNoteEditor } from '../../editor/currentEditor';
import { embedEditorMounter } from '../../editor/noteEditor/embedEditor';
import { noteExtensions } from '../../editor/noteEditor/noteExtensions';
import { revealPendingOffset } from '../../editor/noteEditor/revealOffset';
import { noteScrollMemory, readScrollMemory, restoreScrollPosition } from '../../editor/noteEditor/scrollMemory';
import { showPlaceInNote } from '../../editor/preview/placeInNote';
import { editableCompartment, spellcheckCompartment } from '../../editor/setup/compartments';
import { editableExtensions } from '../../editor/setup/createEditor';
import { editorTypingAttributes } from '../../editor/setup/typingAttributes';
import { anchorOnHeadResize } from '../../editor/text/scrollAnchoring';
import { ensureBodyCaret } from '../../editor/title/bodyCaret';
import { titleCompartment, titleFacet, titleRevisionListener } from '../../editor/title/titleField';
import { tickedByReaders } from '../../editor/widgets/TaskCheckboxWidget';
import { findFrontmatter } from '../../shared/text/frontmatterBounds';
import { whenTypingRests } from '../../shared/whenTypingRests';
import { leaves } from '../../state/leaves';
import { type NoteArrival, takeNoteArrival } from '../../state/noteArrival';
import { preferences } from '../../state/settings/preferences';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';
import { followProperties } from '../../state/vault/propertiesRevision';
import { renderedHtmlCache } from '../../state/vault/renderedNotes';
import { invalidateSchema } from '../../state/vault/revisions';
import { showsInlineTitle } from '../noteHeader/InlineTitle';
import { addLeafEditor, notePageExtensions, rememberScrolling } from './notePageExtensions';
import { type FileEditor, openFileEditor } from './openFileEditor';

interface OpenNote {
  readonly leafId: string;
  readonly path: string;
  /** A folder's own note need not be there: the first save makes it. */
  readonly isFolderPage: boolean;
  readonly fullHead?: boolean;
  /** What `viewState` answered when the note was left. */
  readonly initialView: unknown;
  readonly scroller: HTMLElement;
  /** Lies in the page of the note, with what stands over the text. */
  readonly parent: HTMLElement;
}

/** Opens the editor of the note that is on the screen. Fails with the host's text when the note can't be read. */
export function openNoteEditor(note: OpenNote): FileEditor {
  const { leafId, isFolderPage, fullHead, initialView, scroller, parent } = note;
  const onConflict = (notePath: string, other: OtherVersion): void => {
    if (fullHead) editor.other.value = other;
    else tellConflict(notePath, other);
  };
  const editor = openFileEditor({
    leafId,
    path: note.path,
    parent,
    opened: isFolderPage ? openFolderNote(note.path) : openNote(note.path),
    extensions: (autosave) => [
      noteExtensions(autosave, embedEditorMounter({ onConflict })),
      fullHead ? notePageExtensions(autosave) : [],
      tickedByReaders.of(() => windowOwnerOf(editor.path.peek()) === null),
      titleRevisionListener,
    ],
    onSaved(hash) {
      const path = editor.path.peek();
      renderedHtmlCache.delete(path);
      whenTypingRests(`properties: ${path}`, () => invalidateSchema(path));
      sendHostEvent('saved', { path, hash });
    },
    onConflict: (other) => onConflict(editor.path.peek(), other),
  });
  const { handle, path } = editor;
  const { view } = handle;
  // Read before the caret is placed, which is remembered, too.
  const remembered = fullHead ? noteScrollMemory.get(note.path) : undefined;

  const endings = [
    effect(() => setCurrentNoteEditor({ handle, path: path.value, scroller })),
    effect(() => followProperties(path.value)),
    effect(() => {
      const place = path.value;
      const other = editor.other.peek();
      // Once the host was told of the new place, it shows that, and would forget the question.
      if (other && !fullHead) queueMicrotask(() => tellConflict(place, other));
    }),
    follow(
      () => windowOwnerOf(path.value) !== null,
      (frozen) => setEditorFrozen(view, frozen),
    ),
    follow(
      () => isLeafEditable(leafId, path.value),
      (editable) => {
        if (view.state.readOnly === editable) {
          view.dispatch({ effects: editableCompartment.reconfigure(editableExtensions(editable)) });
        }
        // What is typed must not land in hidden text.
        if (editable) ensureBodyCaret(view);
      },
    ),
    follow(
      () => preferences.value.spellcheck,
      (on) => {
        const attributes = EditorView.contentAttributes.of(editorTypingAttributes(on));
        view.dispatch({ effects: spellcheckCompartment.reconfigure(attributes) });
      },
    ),
    onVaultChanges((events) => {
      if (events.some((event) => event.path === path.peek())) invalidateSchema(path.peek());
    }),
  ];
  if (parent.parentElement) endings.push(anchorOnHeadResize(view, parent.parentElement, parent));
  if (fullHead) {
    endings.push(
      follow(
        () => showsInlineTitle(path.value, isFolderPage),
        (shown) => {
          view.dispatch({ effects: titleCompartment.reconfigure(titleFacet.of(shown)) });
          ensureBodyCaret(view);
        },
      ),
      rememberScrolling(path, scroller, view),
      addLeafEditor(leafId, view),
    );
  }
  const arrival = takeNoteArrival(note.path);
  if (arrival) showArrival(view, arrival);
  const memory = readScrollMemory(initialView) ?? remembered;
  const hasPlace = arrival?.anchor !== undefined || arrival?.writeAt !== undefined;
  if (memory && !hasPlace) endings.push(restoreScrollPosition(view, scroller, memory));
  revealPendingOffset(note.path, view);

  const close = () => {
    for (const end of endings) end();
    setCurrentNoteEditor(null);
    editor.close();
  };
  return { ...editor, close };
}

function showArrival(view: EditorView, { anchor, writeAt }: NoteArrival): void {
  if (anchor !== undefined) showPlaceInNote(view, anchor);
  if (!writeAt) return;
  const { doc } = view.state;
  view.dispatch({ selection: { anchor: writeAt === 'end' ? doc.length : firstLineEnd(doc.toString()) } });
  ensureBodyCaret(view);
  view.focus();
}

/** The end of the first line that is neither a property nor a heading: many templates begin with the note's name. */
function firstLineEnd(text: string): number {
  const start = findFrontmatter(text)?.end ?? 0;
  const [headings = ''] = /^\s*(?:#{1,6}[ \t].*\n?)+/.exec(text.slice(start)) ?? [];
  const end = text.indexOf('\n', start + headings.length);
  return end < 0 ? text.length : end;
}

/** Whether a leaf's text can be changed: not while it is only read, or while another window has the note. Follows both. */
export function isLeafEditable(leafId: string, path: string): boolean {
  return windowOwnerOf(path) === null && leaves.value.get(leafId)?.mode !== 'read';
}

/** The host lets the user decide, for the note on the screen and for those embedded in it. */
function tellConflict(path: string, other: OtherVersion): void {
  if ('copy' in other) sendHostEvent('conflict', { path, sidecar: other.copy });
  else sendHostEvent('error', { message: other.failure });
}

/** The head of the page has asked the index just before. What it lacked then may be there by a second try. */
function openNote(path: string): OpenedText {
  return openText(path, () => currentNoteMeta(path) ?? readMeta(path));
}

function openFolderNote(path: string): OpenedText {
  try {
    return openNote(path);
  } catch (error) {
    if (vaultStore().exists(path)) throw error;
    return openNewText(path);
  }
}

/** Applies a value now and whenever it has changed. CodeMirror refuses a dispatch while an update is in progress. */
function follow(read: () => boolean, apply: (value: boolean) => void): () => void {
  const value = computed(read);
  return effect(() => {
    const current = value.value;
    untracked(() => apply(current));
  });
}
