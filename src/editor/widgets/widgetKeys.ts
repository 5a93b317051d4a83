import { EditorSelection, type EditorState, type Extension, Prec } from '@codemirror/state';
import { type DecorationSet, type EditorView, keymap } from '@codemirror/view';
import { writtenLine } from '../text/invisibleCharacters';
import { BlockWidgetHost } from './BlockWidgetHost';

/** Where the caret gets into what is drawn between two positions: at its first line from above, at its last from below. */
function entryBetween(state: EditorState, shown: DecorationSet, head: number, next: number): number | null {
  const down = next > head;
  let entry: number | null = null;
  shown.between(Math.min(head, next), Math.max(head, next), (from, to, { spec }) => {
    const isPassed = spec.widget instanceof BlockWidgetHost && (down ? from > head : to < head);
    if (isPassed) entry = down ? from : state.doc.lineAt(to).from;
    return isPassed && down ? false : undefined;
  });
  return entry;
}

/** The end of what is drawn above the line whose start a caret is at, or the start of what is drawn below its end. */
function neighbourOf(state: EditorState, shown: DecorationSet, head: number, down: boolean): number | null {
  const line = state.doc.lineAt(head);
  const { to, text } = writtenLine(state.doc, line);
  if (head !== (down ? to : line.from) || text.trim() === '') return null;
  const edge = down ? line.to + 1 : line.from - 1;
  let neighbour: number | null = null;
  shown.between(edge, edge, (from, end, { spec }) => {
    if (spec.widget instanceof BlockWidgetHost && (down ? from : end) === edge) neighbour = edge;
  });
  return neighbour;
}

/**
 * Has the arrow keys lead into drawn constructs, whose source comes in their place. The editor's own keys step over
 * whatever takes whole lines. So do those that delete, which would write a line into the drawing beside it.
 */
export function widgetKeys(shownIn: (state: EditorState) => DecorationSet): Extension {
  const move = (down: boolean) => (view: EditorView) => {
    const { main, ranges } = view.state.selection;
    if (!main.empty || ranges.length > 1) return false;
    const next = view.moveVertically(main, down);
    const entry = entryBetween(view.state, shownIn(view.state), main.head, next.head);
    if (entry === null) return false;
    view.dispatch({
      selection: EditorSelection.cursor(entry, 1, undefined, next.goalColumn),
      scrollIntoView: true,
      userEvent: 'select',
    });
    return true;
  };
  const deleteTowards = (down: boolean) => (view: EditorView) => {
    const { main, ranges } = view.state.selection;
    if (!main.empty || ranges.length > 1) return false;
    const anchor = neighbourOf(view.state, shownIn(view.state), main.head, down);
    if (anchor !== null) view.dispatch({ selection: { anchor }, scrollIntoView: true, userEvent: 'select' });
    return anchor !== null;
  };
  return Prec.high(
    keymap.of([
      { key: 'Backspace', run: deleteTowards(false) },
      { key: 'Delete', run: deleteTowards(true) },
      { key: 'ArrowDown', run: move(true) },
      { key: 'ArrowUp', run: move(false) },
    ]),
  );
}
