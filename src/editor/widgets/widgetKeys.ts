import { EditorSelection, type EditorState, type Extension, Prec } from '@codemirror/state';
import { type DecorationSet, type EditorView, keymap } from '@codemirror/view';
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

/**
 * Has the arrow keys lead into drawn constructs, whose source comes in their place. The editor's own keys step over
 * whatever takes whole lines.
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
  return Prec.high(
    keymap.of([
      { key: 'ArrowDown', run: move(true) },
      { key: 'ArrowUp', run: move(false) },
    ]),
  );
}
