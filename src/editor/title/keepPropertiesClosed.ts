import { syntaxTree } from '@codemirror/language';
import { EditorState, type Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';

/** The end of the line "---" that closes the properties of a note; -1 where nothing closes any. */
function endOfProperties(state: EditorState): number {
  const block = syntaxTree(state).topNode.firstChild;
  if (block?.name !== markdownNodeNames.frontmatter) return -1;
  return block.getChildren(markdownNodeNames.frontmatterMark)[1]?.to ?? -1;
}

/** What is typed behind the closing line begins a line of its own: the properties would be closed no longer. */
const startLine = EditorState.transactionFilter.of((tr) => {
  if (!tr.docChanged || !tr.isUserEvent('input')) return tr;
  const end = endOfProperties(tr.startState);
  if (end < 0) return tr;
  let place = -1;
  tr.changes.iterChanges((from, _to, fromB, _toB, inserted) => {
    if (from === end && /\S/.test(inserted.line(1).text)) place = fromB;
  });
  return place < 0 ? tr : [tr, { changes: { from: place, insert: '\n' }, sequential: true }];
});

/** The keyboards of phones compose each word, and lose it where the text around it changes meanwhile. */
const startLineFirst = EditorView.domEventHandlers({
  compositionstart(_, view) {
    const { main } = view.state.selection;
    if (view.state.readOnly || !main.empty || main.head !== endOfProperties(view.state)) return;
    view.dispatch(view.state.replaceSelection('\n'), { userEvent: 'input' });
  },
});

/** A note that ends right behind its properties can be written on. */
export const keepPropertiesClosed: Extension = [startLine, startLineFirst];
