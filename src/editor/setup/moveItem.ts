import { completionStatus } from '@codemirror/autocomplete';
import { indentLess, indentMore } from '@codemirror/commands';
import type { StateCommand, Text, Transaction } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { enclosing } from '../text/enclosing';
import { lineStartsInRange } from '../text/lineRanges';
import { columnOf, indentInside, indentOf, indentTo, quoteOf } from './indentation';
import { nodeBefore } from './listLine';
import { tidyLists } from './tidyLists';

/** An item of another kind begins a list of its own. */
function itemBefore(item: SyntaxNode): SyntaxNode | null {
  return nodeBefore(item) ?? (item.parent && nodeBefore(item.parent)?.lastChild) ?? null;
}

/** The mark of the item that another one goes into (1), or out of (-1). */
function markBeside({ parent: item }: SyntaxNode, step: 1 | -1): SyntaxNode | null {
  const other = step > 0 ? item && itemBefore(item) : item?.parent?.parent;
  return other?.getChild('ListMark') ?? null;
}

/** How far in an item stands in the one before it. Where there is none, it goes a little further in. */
function indentIn(doc: Text, mark: SyntaxNode): string {
  const before = markBeside(mark, 1);
  const isByTabs = /^ *\t/m.test(doc.sliceString(doc.lineAt((before ?? mark).from).from, mark.parent?.to));
  if (isByTabs) return `${indentTo(doc, (before ?? mark).from)}\t`;
  return before ? indentInside(doc, before) : `${indentTo(doc, mark.from)}  `;
}

/** How far in an item stands out of the one around it. Where there is none, it stands as the next one does. */
function indentOut(doc: Text, mark: SyntaxNode, last: SyntaxNode): string {
  const beside = markBeside(mark, -1) ?? last.parent?.nextSibling?.getChild('ListMark');
  return beside ? indentTo(doc, beside.from) : quoteOf(indentTo(doc, mark.from));
}

/**
 * Moves an item into the one before it (1) or out of the one around it (-1), however far in these stand, and with it the
 * other selected lines. Where there is none, lines move a little.
 */
export const moveItem =
  (step: 1 | -1): StateCommand =>
  ({ state, dispatch }) => {
    const { doc, selection } = state;
    // Tab takes a suggestion first.
    if (state.readOnly || completionStatus(state) === 'active') return false;
    const lines = selection.ranges.flatMap(({ from, to }) => lineStartsInRange(doc, from, Math.max(from, to - 1)));
    const wordsOf = (start: number) => start + indentOf(doc.lineAt(start).text).length;
    const marks = lines.flatMap((start) => enclosing(state, wordsOf(start), 1, 'ListMark') ?? []);
    const mark = (step < 0 && marks.find((each) => markBeside(each, -1))) || marks[0];
    const finish = (edit: Transaction) => {
      const whole = tidyLists(edit);
      if (!whole.newDoc.eq(doc)) dispatch(whole);
    };
    if (!mark) return (step > 0 ? indentMore : indentLess)({ state, dispatch: finish });

    const from = indentTo(doc, mark.from);
    const to = step > 0 ? indentIn(doc, mark) : indentOut(doc, mark, marks.at(-1) ?? mark);
    const moveLine = (start: number) => {
      const { text } = doc.lineAt(start);
      const indent = indentOf(text);
      // Lines that stand further out move as far.
      const asFar = quoteOf(indent).padEnd(columnOf(indent) + columnOf(to) - columnOf(from));
      const insert = indent.startsWith(from) ? to + indent.slice(from.length) : asFar;
      return indent === text ? [] : { from: start, to: start + indent.length, insert };
    };
    const changes = state.changes([...new Set(lines)].map(moveLine));
    const moved = selection.map(changes, 1);
    finish(state.update({ changes, selection: moved, scrollIntoView: true, userEvent: 'input.indent' }));
    return true;
  };
