import { type ChangeSpec, EditorState, type Text } from '@codemirror/state';
import { opensFrontmatter } from '../../shared/text/frontmatterBounds';
import { bodyStart } from './titleField';

const editsOfPeople = ['input', 'delete', 'move'];

/** A text that brings properties of its own takes the place of all there was. */
const bringsProperties = (text: Text) => text.lines > 1 && opensFrontmatter(text.line(1).text);

/**
 * Nobody deletes what they don't see. An edit that reaches into the hidden beginning of a note, such as Backspace before
 * its first letter or a word over all that was selected, changes the text behind it only.
 */
export const keepHiddenBeginning = EditorState.transactionFilter.of((tr) => {
  const start = tr.docChanged && editsOfPeople.some((event) => tr.isUserEvent(event)) ? bodyStart(tr.startState) : 0;
  if (start === 0) return tr;
  const changes: ChangeSpec[] = [];
  let caret = -1;
  tr.changes.iterChanges((from, to, _fromB, _toB, insert) => {
    const isHidden = from < start && to > from && !bringsProperties(insert);
    if (isHidden) caret = start + insert.length;
    changes.push(isHidden ? { from: start, to: Math.max(start, to), insert } : { from, to, insert });
  });
  return caret < 0 ? tr : { ...tr, changes, selection: { anchor: caret } };
});
