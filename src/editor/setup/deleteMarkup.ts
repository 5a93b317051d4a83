import { deleteMarkupBackward } from '@codemirror/lang-markdown';
import type { StateCommand, Transaction } from '@codemirror/state';
import { enclosing } from '../text/enclosing';
import { openingMarks } from '../text/openingMarks';
import { indentInside, indentTo } from './indentation';
import { nodeBefore } from './listLine';
import { tidyLists } from './tidyLists';

/**
 * Backspace behind the marks of a line takes the last one away. The words of an item go on with the item before it, or with
 * the text around the list. CodeMirror would put blanks in the place of a task's box, too, which makes code of the words in
 * some lists.
 */
export const deleteMarkup: StateCommand = ({ state, dispatch }) => {
  const { head, empty } = state.selection.main;
  const finish = (edit: Transaction) => dispatch(tidyLists(edit));
  const marks = openingMarks(state, state.doc.lineAt(head));
  const last = marks && enclosing(state, marks.end, -1, 'ListMark', 'TaskMarker');
  const item = last && enclosing(state, last.from, 1, 'ListItem');
  if (!item || head !== marks?.text || !empty || state.selection.ranges.length > 1)
    return deleteMarkupBackward({ state, dispatch: finish });
  const before = nodeBefore(item)?.getChild('ListMark');
  const insert = before ? indentInside(state.doc, before).slice(indentTo(state.doc, item.from).length) : '';
  const edit = {
    changes: { from: item.from, to: head, insert },
    selection: { anchor: item.from + insert.length },
    scrollIntoView: true,
    userEvent: 'delete',
  };
  finish(state.update(edit));
  return true;
};
