import { completionStatus } from '@codemirror/autocomplete';
import type { StateCommand } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { enclosing } from '../text/enclosing';
import { blanksAfter, lineStartsInRange } from '../text/lineRanges';

/** What comes before a node, past the marks of a quote around it. */
function nodeBefore({ prevSibling }: SyntaxNode): SyntaxNode | null {
  return prevSibling?.name === 'QuoteMark' ? nodeBefore(prevSibling) : prevSibling;
}

/** An item of another kind begins a list of its own. */
function itemBefore(item: SyntaxNode): SyntaxNode | null {
  return nodeBefore(item) ?? (item.parent && nodeBefore(item.parent)?.lastChild) ?? null;
}

const indentOf = (text: string) => /^[\s>]*/.exec(text)?.[0] ?? '';

/**
 * Moves an item into the one before it (1) or out of the one around it (-1), however far in these stand, and with it the
 * other selected lines. False where there is none.
 */
export const moveItem =
  (step: 1 | -1): StateCommand =>
  ({ state, dispatch }) => {
    const { doc, selection } = state;
    const line = doc.lineAt(selection.main.from);
    const own = indentOf(line.text);
    const item = enclosing(state, line.from + own.length, 1, 'ListMark')?.parent;
    const other = item && (step > 0 ? itemBefore(item) : item.parent?.parent);
    const mark = other?.getChild('ListMark');
    // Tab takes a suggestion first.
    if (!mark || state.readOnly || completionStatus(state) === 'active') return false;

    const otherLine = doc.lineAt(mark.from);
    // Another item may begin on the same line.
    let indent = doc.sliceString(otherLine.from, mark.from).replace(/[^\s>]/g, ' ');
    if (step > 0) {
      const isByTabs = /^\t/m.test(doc.sliceString(otherLine.from, line.to));
      indent += isByTabs ? '\t' : ' '.repeat(blanksAfter(otherLine, mark.to) - mark.from);
    }
    const starts = selection.ranges.flatMap(({ from, to }) => lineStartsInRange(doc, from, Math.max(from, to - 1)));
    const changes = state.changes(
      [...new Set(starts)]
        .map((start) => doc.lineAt(start))
        .filter(({ text }) => text.trim() !== '')
        .map(({ from, text }) => {
          if (text.startsWith(own)) return { from, to: from + own.length, insert: indent };
          // One that stands further out moves as far, and stays in its quote.
          const before = indentOf(text);
          const length = Math.max(/.*> ?|/.exec(before)?.[0].length ?? 0, before.length + indent.length - own.length);
          return { from, to: from + before.length, insert: before.slice(0, length) + indent.slice(own.length) };
        }),
    );
    const moved = selection.map(changes, 1);
    dispatch(state.update({ changes, selection: moved, scrollIntoView: true, userEvent: 'input.indent' }));
    return true;
  };
