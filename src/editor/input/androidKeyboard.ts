import { type Extension, Transaction } from '@codemirror/state';
import { EditorView, runScopeHandlers, ViewPlugin } from '@codemirror/view';
import { splitsLineEnd } from '../text/invisibleCharacters';

/*
 * On Android, CodeMirror lets the keyboard write into an `EditContext`, a text beside the document. Other systems write
 * into the document itself. These are the differences that @codemirror/view 6.44.3 leaves. Remove each once its test in
 * androidKeyboard.test.ts passes without it.
 */

function editContextOf({ contentDOM }: EditorView): EventTarget | null {
  return 'editContext' in contentDOM ? (contentDOM.editContext as EventTarget | null) : null;
}

/** The keyboard would go on to replace what it last had in hand, whatever stands there by now. */
function endComposition(view: EditorView): void {
  const context = editContextOf(view);
  if (!context || !view.composing) return;
  Reflect.set(view.contentDOM, 'editContext', null);
  Reflect.set(view.contentDOM, 'editContext', context);
}

/** The keyboard knows of its own letters, and of the one that its Backspace takes. */
const isTyped = (tr: Transaction): boolean =>
  tr.isUserEvent('input.type') ||
  (tr.isUserEvent('delete.backward') && tr.newDoc.length === tr.startState.doc.length - 1);

/** What the keyboard has written, in positions of the `EditContext`. TypeScript doesn't know it yet. */
type TextUpdateEvent = Event & Readonly<Record<'updateRangeStart' | 'selectionEnd', number>>;

/** Where the word begins that the keyboard has in hand: in Japanese no blank tells. */
const wordStarts = new WeakMap<EditorView, number>();

/**
 * Ends the composition of a word that something else has changed: a suggestion that was tapped, or a sync that has taken its
 * line away. What others write beside it leaves it alone.
 */
const endWhenChanged = EditorView.updateListener.of(({ view, docChanged, changes, startState, transactions }) => {
  if (!docChanged || !view.composing || transactions.some(isTyped)) return;
  const { from, to, head } = startState.selection.main;
  const wordStart = wordStarts.get(view) ?? head;
  wordStarts.set(view, changes.mapPos(wordStart, 1));
  let isChanged =
    transactions.some((tr) => tr.annotation(Transaction.userEvent)) && Boolean(changes.touchesRange(from, to));
  changes.iterChangedRanges((start, end) => {
    isChanged ||= start < head && end > wordStart;
  });
  if (isChanged) endComposition(view);
});

/** Enter waits for the next frame otherwise, and is forgotten when a letter comes before that: the page may be busy. */
function pressEnterAtOnce(event: KeyboardEvent, view: EditorView): void {
  const isSure = view.state.readOnly || editContextOf(view) !== null;
  // So it marks the keys that it sends itself.
  if (event.key === 'Enter' && !event.isComposing && isSure) Reflect.set(event, 'synthetic', true);
}

/** CodeMirror takes one character that is deleted for a key. The line ends of Windows have two. */
const deleteLineEnd = EditorView.inputHandler.of((view, from, to, text) => {
  const { doc, selection } = view.state;
  const { head, empty } = selection.main;
  if (text || !empty || to - from !== 2 || !splitsLineEnd(doc, from + 1) || !editContextOf(view)) return false;
  const key = new KeyboardEvent('keydown', { key: to === head ? 'Backspace' : 'Delete' });
  return runScopeHandlers(view, key, 'editor');
});

const listened = new WeakSet<EventTarget>();

function listen(view: EditorView): void {
  const context = editContextOf(view);
  if (!context || listened.has(context)) return;
  listened.add(context);
  context.addEventListener('textupdate', (event) => {
    const { updateRangeStart, selectionEnd } = event as TextUpdateEvent;
    wordStarts.set(view, view.state.selection.main.head - (selectionEnd - updateRangeStart));
  });
  context.addEventListener('compositionstart', () => {
    // Extensions hear of a composition as they do on other systems.
    view.contentDOM.dispatchEvent(new CompositionEvent('compositionstart'));
    // A filter may leave a part of what is selected. The keyboard would take its word for all that came in its place.
    const { main } = view.state.selection;
    if (!main.empty && !view.state.readOnly) view.dispatch({ changes: main, userEvent: 'input.type' });
  });
}

/**
 * For a second after a tap beside a widget, such as another one's caret, CodeMirror leaves the browser's caret alone. A line
 * that is drawn anew sends that to its start, and the next letter would land there.
 */
const restoreCaret = EditorView.updateListener.of(({ view, changes, startState }) => {
  const { from, to } = startState.doc.lineAt(startState.selection.main.head);
  if (changes.touchesRange(from, to)) Reflect.get(view, 'inputState').endAndroidSelection?.();
});

export const androidKeyboard: Extension = [
  endWhenChanged,
  restoreCaret,
  deleteLineEnd,
  EditorView.domEventObservers({ focus: (_, view) => listen(view) }),
  ViewPlugin.define((view) => {
    const press = (event: KeyboardEvent) => pressEnterAtOnce(event, view);
    // Before CodeMirror's own listener, which is the first of the text.
    view.dom.addEventListener('keydown', press, { capture: true });
    return { destroy: () => view.dom.removeEventListener('keydown', press, { capture: true }) };
  }),
];
