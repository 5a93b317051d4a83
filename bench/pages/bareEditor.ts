import { defaultKeymap, history, historyKeymap } from '@codemirror/commands';
import { markdown } from '@codemirror/lang-markdown';
import { defaultHighlightStyle, syntaxHighlighting } from '@codemirror/language';
import { EditorView, keymap } from '@codemirror/view';

declare global {
  /** Shows a text in the editor component as it comes, in place of the last one. */
  var openBareEditor: (doc: string) => void;
  /** Brings the first place with these words into view. */
  var scrollBareEditor: (words: string) => void;
}

let view: EditorView | undefined;

globalThis.openBareEditor = (doc) => {
  view?.destroy();
  view = new EditorView({
    parent: document.querySelector('main') ?? document.body,
    doc,
    extensions: [
      history(),
      keymap.of([...defaultKeymap, ...historyKeymap]),
      markdown(),
      syntaxHighlighting(defaultHighlightStyle),
      // Without it the lines of a note would run out of the phone, and be cheaper to lay out.
      EditorView.lineWrapping,
    ],
  });
};

globalThis.scrollBareEditor = (words) => {
  const place = view?.state.doc.toString().indexOf(words) ?? 0;
  view?.dispatch({ effects: EditorView.scrollIntoView(place, { y: 'start' }) });
};
