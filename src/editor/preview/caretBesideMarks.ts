import { syntaxTree } from '@codemirror/language';
import {
  EditorSelection,
  EditorState,
  type Extension,
  Prec,
  type SelectionRange,
  type StateCommand,
} from '@codemirror/state';
import { type DecorationSet, EditorView, keymap } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { endMarks } from '../format/markAtCaret';
import { enclosing } from '../text/enclosing';
import { snapOutOfAtomicRange } from '../text/lineRanges';
import { openingMarks, wordsEnd } from '../text/openingMarks';

/*
 * Marks of the source take no room: the places before and behind one look the same, and whoever sets a caret can't tell what
 * they will write in. So it stands outside of every link, bold text and the like that nobody can see it stand in, but within
 * what its whole line is: a heading, an item, a named block. An arrow key leads on from there to the other side of the marks.
 */

function isHidden(hidden: DecorationSet, from: number, to: number): boolean {
  let end = from;
  hidden.between(from, to, (start, next) => {
    if (start > end) return false;
    end = Math.max(end, next);
    return undefined;
  });
  return end >= to;
}

/** Leaves all of which nothing can be seen between a place and its end, or its start. */
function outsideOf(
  state: EditorState,
  hidden: DecorationSet,
  from: number,
  mayLeave = (_: SyntaxNode) => true,
): number {
  let place = from;
  let node: SyntaxNode | null = syntaxTree(state).resolve(place, 0);
  for (; node && !node.type.is('Block') && mayLeave(node); node = node.parent) {
    if (isHidden(hidden, place, node.to)) place = node.to;
    else if (isHidden(hidden, node.from, place)) place = node.from;
  }
  return place;
}

/** Where a caret stands that is set at a place, and where one goes that an arrow key leads there. */
function placesFor(state: EditorState, hidden: DecorationSet, caret: number) {
  const line = state.doc.lineAt(caret);
  const marks = openingMarks(state, line);
  if (marks && caret <= marks.end) return { set: marks.text, ledOn: line.from };
  const end = wordsEnd(state, caret);
  return caret > end ? { set: end, ledOn: line.to } : { set: outsideOf(state, hidden, caret), ledOn: caret };
}

/** Selected text with one mark of a pair has the other one, too. Left alone, that would be text. */
function withPairs(state: EditorState, hidden: DecorationSet, range: SelectionRange): SelectionRange {
  const to = outsideOf(state, hidden, range.to, (node) => node.from >= range.from);
  const from = outsideOf(state, hidden, range.from, (node) => node.to <= to);
  return range.anchor < range.head ? EditorSelection.range(from, to) : EditorSelection.range(to, from);
}

/** Has carets stand where what is written next belongs. `hiddenNow` answers the parts of the text that take no room. */
export function caretBesideMarks(hiddenNow: () => DecorationSet): Extension {
  /** Whether the next caret is set, and not led on from where it is. */
  let isSet = false;

  const placeCarets = EditorState.transactionFilter.of((tr) => {
    if (!tr.selection || tr.docChanged || !tr.isUserEvent('select')) return tr;
    const { startState: state, selection } = tr;
    const hidden = hiddenNow();
    const isPress = tr.isUserEvent('select.pointer');
    const ranges = selection.ranges.map((range) => {
      // A phone's own handles would jump.
      if (!range.empty) return isPress || tr.scrollIntoView ? withPairs(state, hidden, range) : range;
      const { set, ledOn } = placesFor(state, hidden, range.head);
      const looksSame = ({ head }: SelectionRange) =>
        head === set || isHidden(hidden, Math.min(head, range.head), Math.max(head, range.head));
      const isLedOn = !isSet && !isPress && state.selection.ranges.some(looksSame);
      const caret = isLedOn ? snapOutOfAtomicRange(hidden, ledOn, ledOn < set) : set;
      return EditorSelection.cursor(caret, range.assoc, range.bidiLevel ?? undefined, range.goalColumn);
    });
    const placed = EditorSelection.create(ranges, selection.mainIndex);
    return placed.eq(selection) ? tr : [tr, { selection: placed }];
  });

  /** A key that deletes selects the picture beside the caret first: letter by letter, its name would lead to none. */
  const selectPicture = (forward: boolean) => (view: EditorView) => {
    const { main, ranges } = view.state.selection;
    const picture = enclosing(view.state, main.head, forward ? 1 : -1, 'Image', markdownNodeNames.embed);
    const [head, anchor] = forward ? [picture?.from, picture?.to] : [picture?.to, picture?.from];
    if (head !== main.head || anchor === undefined || !main.empty || ranges.length > 1) return false;
    view.dispatch({ selection: { anchor, head } });
    return true;
  };

  /** A key that deletes takes the letter beside the caret, and not the marks between both. */
  const stepInside = (forward: boolean) => (view: EditorView) => {
    const { state } = view;
    const { head, empty } = state.selection.main;
    let inside = head;
    hiddenNow().between(head, head, (from, to) => {
      if ((forward ? from : to) === head) inside = forward ? to : from;
    });
    if (empty && state.selection.ranges.length === 1 && outsideOf(state, hiddenNow(), inside) === head)
      view.dispatch({ selection: { anchor: inside } });
    return false;
  };

  /** What is left of bold text and the like when its last letter has gone: two marks with nothing between them. */
  const deleteEmptyPair: StateCommand = ({ state, dispatch }) => {
    const { head, empty } = state.selection.main;
    const { from, text } = state.doc.lineAt(head);
    const mark = /(?:\*+|_+|~~|==|`+)$/.exec(text.slice(0, head - from))?.[0];
    if (!empty || state.readOnly || state.selection.ranges.length > 1) return false;
    if (!mark || !text.startsWith(mark, head - from)) return false;
    const changes = { from: head - mark.length, to: head + mark.length };
    dispatch(state.update({ changes, scrollIntoView: true, userEvent: 'delete.backward' }));
    return true;
  };

  return [
    placeCarets,
    EditorView.domEventObservers({
      pointerdown() {
        isSet = true;
      },
      keydown({ key, metaKey }) {
        isSet = metaKey || key === 'Home' || key === 'End';
      },
    }),
    EditorView.updateListener.of(({ selectionSet }) => {
      if (selectionSet) isSet = false;
    }),
    // Before the keys of lists and tables, which the language has.
    Prec.highest(keymap.of([{ key: 'Enter', run: endMarks }])),
    Prec.high(
      keymap.of([
        { key: 'Backspace', run: selectPicture(false) },
        { key: 'Backspace', run: stepInside(false) },
        { key: 'Backspace', run: deleteEmptyPair },
        { key: 'Mod-Backspace', mac: 'Alt-Backspace', run: stepInside(false) },
        { key: 'Delete', run: selectPicture(true) },
        { key: 'Delete', run: stepInside(true) },
        { key: 'Mod-Delete', mac: 'Alt-Delete', run: stepInside(true) },
      ]),
    ),
  ];
}
