import { isolateHistory } from '@codemirror/commands';
import { EditorSelection } from '@codemirror/state';
import { EditorView, ViewPlugin } from '@codemirror/view';
import type { DictationText } from '../../bridge/pushHubs';
import { collabBindingOf } from '../../editor/autosave/coeditHooks';
import { offerToCopy } from '../../shared/copyToClipboard';
import { firstCallOnly } from '../../shared/firstCallOnly';
import { answerSelectionRequest, onDictationFinal, onSelectionRequest, voiceControl } from '../engine/voiceRequest';
import { dictationPartial, dictationPartialField } from './partialText';

/** An insertion of dictated text. Its range and `text` follow the edits made since. */
export interface Dictation {
  readonly view: EditorView;
  readonly at: number;
  readonly dictated: string;
  /** Words that corrections of it have added to the dictionary. */
  readonly learned: Set<string>;
  /** Whether a word of it has been corrected. */
  isCorrected: boolean;
  from: number;
  to: number;
  text: string;
}

/** The page's latest insertion, while corrections of it may be learned. */
export const lastDictation: { current: Dictation | null } = { current: null };

let focused: EditorView | null = null;

/** The note editor that had the focus last, while it is still in the page. */
export function lastFocusedEditor(): EditorView | null {
  if (!focused?.dom.isConnected) focused = null;
  return focused;
}

function clearPartial(view: EditorView): void {
  if (view.state.field(dictationPartialField, false)?.size) view.dispatch({ effects: dictationPartial.of(null) });
}

const isWritable = ({ state }: EditorView) => !state.readOnly && state.facet(EditorView.editable);

/** Replaces the main selection, as an undo step of its own. A note that is being read gets nothing. */
export function insertDictation(view: EditorView, text: string): void {
  if (!isWritable(view)) return;
  const { selection } = view.state;
  const { main } = selection;
  const changes = view.state.changes({ from: main.from, to: main.to, insert: text });
  const caret = EditorSelection.cursor(changes.mapPos(main.to, 1));
  const transaction = view.state.update({
    changes,
    selection: selection.map(changes).replaceRange(caret, selection.mainIndex),
    effects: dictationPartial.of(null),
    annotations: isolateHistory.of('full'),
    userEvent: 'input.dictation',
    scrollIntoView: true,
  });
  const shared = collabBindingOf(view);
  shared?.stopCapturing();
  view.dispatch(transaction);
  shared?.stopCapturing();
  // Transaction filters may have changed the edit, as for Windows line ends.
  const from = transaction.changes.mapPos(main.from, -1);
  const to = transaction.changes.mapPos(main.to, 1);
  const written = transaction.newDoc.sliceString(from, to);
  const rest = { text: written, dictated: text, learned: new Set<string>(), isCorrected: false, at: Date.now() };
  lastDictation.current = { view, from, to, ...rest };
}

function receive({ kind, text, committed, tentative }: DictationText): void {
  const view = lastFocusedEditor();
  const isOpen = view !== null && isWritable(view);
  if (kind === 'final' && text) {
    if (isOpen) insertDictation(view, text);
    else offerToCopy(text, 'What you dictated went into no note');
  }
  if (isOpen && kind === 'partial') view.dispatch({ effects: dictationPartial.of({ committed, tentative }) });
  else if (view) clearPartial(view);
}

function selectedText(): string | null {
  const state = lastFocusedEditor()?.state;
  return state?.sliceDoc(state.selection.main.from, state.selection.main.to) || null;
}

/** Listens to the engine for the rest of the page's life. Later calls do nothing. */
export const installDictation = firstCallOnly(() => {
  onDictationFinal(receive);
  onSelectionRequest((req) => answerSelectionRequest(req, selectedText()));
});

/** Tells the engine whether dictated text should come to this page. */
export const dictationFocusHandlers = EditorView.domEventHandlers({
  focus(_, view) {
    focused = view;
    voiceControl({ t: 'focus-hint', orvu_editor: true });
  },
  blur(_, view) {
    clearPartial(view);
    voiceControl({ t: 'focus-hint', orvu_editor: false });
  },
});

/** For an editor that has the focus without having seen it come. One that is gone stays in memory no longer. */
export const followFocus = ViewPlugin.define((view) => ({
  update() {
    if (view.hasFocus) focused = view;
  },
  destroy() {
    if (focused === view) focused = null;
    if (lastDictation.current?.view === view) lastDictation.current = null;
  },
}));
