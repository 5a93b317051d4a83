import { EditorView } from '@codemirror/view';
import { enclosing } from '../text/enclosing';

/**
 * Has the marks that close a code block begin where those that open it do. Below an indented line they would stand as far in
 * as that, and be code.
 */
export const closeFence = EditorView.inputHandler.of((view, from, to, text) => {
  const { state } = view;
  const line = state.doc.lineAt(from);
  const [blanks = ''] = /^[ \t]*/.exec(line.text) ?? [];
  const typed = line.text.slice(blanks.length, from - line.from) + text;
  if (!/^(?:`{3}|~{3})$/.test(typed) || to !== from || state.readOnly) return false;
  const fence = enclosing(state, line.from, 1, 'FencedCode');
  const indent = fence ? fence.from - state.doc.lineAt(fence.from).from : blanks.length;
  if (!fence || fence.from >= line.from || indent >= blanks.length) return false;
  view.dispatch({
    changes: { from: line.from + indent, to, insert: typed },
    selection: { anchor: line.from + indent + typed.length },
    scrollIntoView: true,
    userEvent: 'input.type',
  });
  return true;
});
