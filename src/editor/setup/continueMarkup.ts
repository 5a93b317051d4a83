import { insertNewlineContinueMarkupCommand } from '@codemirror/lang-markdown';
import { syntaxTree } from '@codemirror/language';
import type { EditorState, StateCommand, Transaction } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';

/** CodeMirror would move a second item a line down first, and leave the list only with a third Enter. */
const goOn = insertNewlineContinueMarkupCommand({ nonTightLists: false });

/** Whether an edit has taken the mark from an empty item and left its line blank, right below the item before it. */
function leavesList({ startState, newSelection, newDoc }: Transaction): boolean {
  const { main, ranges } = newSelection;
  const line = newDoc.lineAt(main.head);
  if (ranges.length > 1 || line.number === 1 || newDoc.lines > startState.doc.lines || line.text.trim()) return false;
  return newDoc.line(line.number - 1).text.trim() !== '' && isInItem(startState, line.from - 1);
}

function isInItem(state: EditorState, position: number): boolean {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(position, -1);
  while (node && node.name !== 'ListItem') node = node.parent;
  return node !== null;
}

/**
 * Enter in a list or a quote goes on with it. On an empty item it ends the list, with a blank line: what is written right
 * below an item belongs to that.
 */
export const continueMarkup: StateCommand = ({ state, dispatch }) =>
  goOn({
    state,
    dispatch(tr) {
      if (!leavesList(tr)) return dispatch(tr);
      const { head } = tr.newSelection.main;
      const gap = {
        changes: { from: head, insert: state.lineBreak },
        selection: { anchor: head + 1 },
        sequential: true,
      };
      dispatch(state.update({ changes: tr.changes, scrollIntoView: true, userEvent: 'input' }, gap));
    },
  });
