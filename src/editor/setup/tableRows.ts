import { syntaxTree } from '@codemirror/language';
import type { EditorState, StateCommand, TransactionSpec } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import type { SyntaxNode } from '../dialect/noteParser';
import { cellsOf } from '../dialect/tableParts';
import { writtenLine } from '../text/invisibleCharacters';

/** The row of a table whose cells a position is between. */
function rowAround(state: EditorState, position: number): SyntaxNode | null {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(position, -1);
  while (node && node.name !== 'TableRow' && node.name !== 'TableHeader') node = node.parent;
  const end = writtenLine(state.doc, state.doc.lineAt(position)).to;
  return node && position > node.from && position < Math.min(node.to, end) ? node : null;
}

function goOn({ doc }: EditorState, row: SyntaxNode, table: SyntaxNode): TransactionSpec {
  let next = row.nextSibling;
  while (next && next.name !== 'TableRow') next = next.nextSibling;
  if (next) {
    const [bar = ''] = /^\|? ?/.exec(doc.sliceString(next.from, next.to)) ?? [];
    return { selection: { anchor: next.from + bar.length }, userEvent: 'select' };
  }
  // Stands before every row but the first, which may begin an item.
  const dashes = table.getChild('TableDelimiter') ?? row;
  const indent = doc.sliceString(doc.lineAt(dashes.from).from, dashes.from);
  const line = doc.lineAt(row.from);
  if (row.name === 'TableRow' && cellsOf(row).every((cell) => cell === null)) {
    const gap = `${indent.trimEnd()}\n${indent}`;
    const changes = { from: line.from, to: writtenLine(doc, line).to, insert: gap };
    return { changes, selection: { anchor: line.from + gap.length }, userEvent: 'input' };
  }
  const header = table.getChild('TableHeader') ?? row;
  const from = writtenLine(doc, doc.lineAt(table.to)).to;
  const insert = `\n${indent}|${'  |'.repeat(cellsOf(header).length)}`;
  return { changes: { from, insert }, selection: { anchor: from + indent.length + 3 }, userEvent: 'input' };
}

/**
 * Enter in a cell leads to the row below, and makes one behind the last. In an empty last row it ends the table. Behind the
 * last bar it ends the line, as everywhere.
 */
export const nextTableRow: StateCommand = ({ state, dispatch }) => {
  const { main, ranges } = state.selection;
  const row = ranges.length === 1 ? rowAround(state, main.head) : null;
  // What is selected stays: written over by a line end, it would tear the row.
  if (!row?.parent || rowAround(state, main.anchor)?.from !== row.from || state.readOnly) return false;
  dispatch(state.update(goOn(state, row, row.parent), { scrollIntoView: true }));
  return true;
};

/** Lines that are pasted into a cell become one: a row has only one. Rows stay rows. */
export const pasteInCell = EditorView.clipboardInputFilter.of((text, state) => {
  const isCell = /^[^|]*\n[^|]*$/.test(text) && rowAround(state, state.selection.main.from) !== null;
  return isCell ? text.trim().replace(/\s*\n\s*/g, ' ') : text;
});
