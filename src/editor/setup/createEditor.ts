import { LanguageDescription, syntaxHighlighting } from '@codemirror/language';
import { EditorState, type Extension, type Transaction } from '@codemirror/state';
import { EditorView, logException, ViewPlugin } from '@codemirror/view';
import { endTyping, noticeTyping } from '../../shared/whenTypingRests';
import { updateWithScrollAnchor } from '../text/scrollAnchoring';
import { baseExtensions } from './baseExtensions';
import { dispatchParsed, withFirstScreenParsed } from './catchUpTree';
import { keepLineBreaks, patchComposing, patchScrollAnchoring } from './codeMirrorInternals';
import { editableCompartment, extensionsCompartment, languageCompartment } from './compartments';
import { editorHighlightStyle } from './highlightStyle';
import { markdownLanguage } from './markdownLanguage';
import { setDocHandlers } from './setDocHandler';

export interface EditorOptions {
  readonly doc: string;
  readonly editable: boolean;
  /** The app's Markdown when absent; null reads the text as nothing but text. */
  readonly language?: LanguageDescription | Extension | null;
  readonly extensions?: Extension;
  readonly parent: Element;
}

export interface EditorHandle {
  readonly view: EditorView;
  /** Replaces the whole text. The caret stays where it was, or goes to the new end. */
  readonly setDoc: (text: string) => void;
  /** Ends the editor; its extensions clean up then, autosave with a last save. */
  readonly destroy: () => void;
}

/** What `editableCompartment` holds. */
export function editableExtensions(editable: boolean): Extension {
  // A text field is one thing to VoiceOver: its headings, links and tables can't be reached.
  const role = editable ? 'textbox' : 'document';
  return [
    EditorState.readOnly.of(!editable),
    EditorView.editable.of(editable),
    EditorView.contentAttributes.of({ role }),
    editable ? [] : focusForReaders,
  ];
}

/**
 * A text that is only read has no caret to lead about. Its keys are the browser's: they scroll, copy and find. The element
 * around it takes the focus for that, by Tab and by a press, after which CodeMirror would leave it where it was.
 */
const focusForReaders = ViewPlugin.define(
  ({ scrollDOM }) => {
    scrollDOM.tabIndex = 0;
    return {
      destroy() {
        scrollDOM.tabIndex = -1;
      },
    };
  },
  { eventObservers: { mousedown: (_, { scrollDOM }) => scrollDOM.focus({ preventScroll: true }) } },
);

/** Makes a text editor: every one of the app comes from here. */
export function createEditor(options: EditorOptions): EditorHandle {
  const { doc, editable, language = markdownLanguage, extensions = [], parent } = options;
  const state = EditorState.create({
    doc,
    extensions: [
      baseExtensions(),
      languageCompartment.of(language instanceof LanguageDescription ? withoutColours : (language ?? [])),
      editableCompartment.of(editableExtensions(editable)),
      extensionsCompartment.of(extensions),
      EditorView.domEventHandlers({ blur: endTyping }),
      // Last, so that an extension can give a better name.
      EditorView.contentAttributes.of({ 'aria-label': 'Text' }),
    ],
  });
  const view = new EditorView({ parent, state: withFirstScreenParsed(state), dispatchTransactions });
  keepLineBreaks(view);
  patchScrollAnchoring(view);
  patchComposing(view);
  if (language instanceof LanguageDescription) void colour(view, language);
  const destroy = () => {
    view.destroy();
    endTyping();
  };
  return { view, setDoc: (text) => setDoc(view, text), destroy };
}

function dispatchTransactions(transactions: readonly Transaction[], view: EditorView): void {
  if (transactions.some((tr) => tr.docChanged && (tr.isUserEvent('input') || tr.isUserEvent('delete')))) noticeTyping();
  updateWithScrollAnchor(transactions, view, () => dispatchParsed(transactions, view));
}

/** What `languageCompartment` holds while the grammar of a code file is fetched. */
const withoutColours: Extension = [];

/** Nobody waits for colours: the text can be edited at once, and stays as it is where its grammar can't be fetched. */
async function colour(view: EditorView, language: LanguageDescription): Promise<void> {
  try {
    const support = language.support ?? (await language.load());
    if (languageCompartment.get(view.state) !== withoutColours) return;
    view.dispatch({ effects: languageCompartment.reconfigure([support, syntaxHighlighting(editorHighlightStyle)]) });
  } catch (error) {
    logException(view.state, error, `the grammar of ${language.name}`);
  }
}

function setDoc(view: EditorView, text: string): void {
  const handler = setDocHandlers.get(view);
  if (handler) {
    handler(text);
    return;
  }
  const { doc, selection } = view.state;
  view.dispatch({
    changes: { from: 0, to: doc.length, insert: text },
    selection: { anchor: Math.min(selection.main.anchor, text.length) },
  });
}
