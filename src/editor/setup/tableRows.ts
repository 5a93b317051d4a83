import { completionStatus } from '@codemirror/autocomplete';
import type { EditorState, StateCommand, TransactionSpec } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import type { SyntaxNode } from '../dialect/noteParser';
import { cellsOf } from '../dialect/tableParts';
import { enclosing } from '../text/enclosing';
import { writtenLine } from '../text/invisibleCharacters';

const isRow = ({ name }: SyntaxNode) => name === 'TableRow' || name === 'TableHeader';

const rowAt = (state: EditorState, position: number, side: -1 | 1) =>
  enclosing(state, position, side, 'TableRow', 'TableHeader');

/** The row of a table whose cells a position is between. */
function rowAround(state: EditorState, position: number): SyntaxNode | null {
  const node = rowAt(state, position, -1);
  const end = writtenLine(state.doc, state.doc.lineAt(position)).to;
  return node && position > node.from && position < Math.min(node.to, end) ? node : null;
}

function neighbour(row: SyntaxNode, step: 1 | -1): SyntaxNode | null {
  const next = step > 0 ? row.nextSibling : row.prevSibling;
  return !next || isRow(next) ? next : neighbour(next, step);
}

function goOn({ doc }: EditorState, row: SyntaxNode, table: SyntaxNode): TransactionSpec {
  const next = neighbour(row, 1);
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

/** Where someone writes on in a cell of a row. */
export function endOfCell(state: EditorState, row: SyntaxNode, column: number): number {
  const cell = cellsOf(row)[column];
  if (cell) return cell.to;
  const bars = row.getChildren('TableDelimiter');
  const bar = bars[bars[0]?.from === row.from ? column : column - 1];
  if (!bar) return row.to;
  return bar.to + (state.sliceDoc(bar.to, bar.to + 1) === ' ' ? 1 : 0);
}

/** The name of each column of a new table, which is written over. */
export const newColumn = 'Column';

/** Whether a cell still has that name. Where a table has something below its heads, the name is its author's. */
function isNewColumn(state: EditorState, { from, to, parent }: SyntaxNode): boolean {
  const rows = parent?.parent?.getChildren('TableRow') ?? [];
  return state.sliceDoc(from, to) === newColumn && rows.flatMap(cellsOf).every((cell) => cell === null);
}

/** Tab in a table leads to the next cell, and makes one that the row lacks, or a row behind the last. Shift and Tab lead back. */
export const moveToCell =
  (step: 1 | -1): StateCommand =>
  ({ state, dispatch }) => {
    const { main, ranges } = state.selection;
    const row = ranges.length === 1 ? (rowAt(state, main.head, -1) ?? rowAt(state, main.head, 1)) : null;
    // Tab takes a suggestion first.
    if (!row?.parent || state.readOnly || completionStatus(state) === 'active') return false;
    const bars = row.getChildren('TableDelimiter');
    const column = bars.filter(({ from }) => from < main.head).length - (bars[0]?.from === row.from ? 1 : 0) + step;
    const columns = cellsOf(row.parent.getChild('TableHeader') ?? row).length;
    if (column === cellsOf(row).length && column < columns) {
      const bar = state.sliceDoc(row.to - 1, row.to) === '|' ? '' : ' |';
      const changes = { from: row.to, insert: `${bar}  |` };
      const selection = { anchor: row.to + bar.length + 1 };
      dispatch(state.update({ changes, selection, scrollIntoView: true, userEvent: 'input' }));
      return true;
    }
    const isInRow = column >= 0 && column < cellsOf(row).length;
    const target = isInRow ? row : neighbour(row, step);
    const place = isInRow ? column : step > 0 ? 0 : cellsOf(target ?? row).length - 1;
    if (target) {
      const cell = cellsOf(target)[place];
      const head = endOfCell(state, target, place);
      const selection = { anchor: cell && isNewColumn(state, cell) ? cell.from : head, head };
      dispatch(state.update({ selection, scrollIntoView: true, userEvent: 'select' }));
    } else if (step > 0) dispatch(state.update(goOn(state, row, row.parent), { scrollIntoView: true }));
    return true;
  };

/** Lines that are pasted into a cell become one: a row has only one. Rows stay rows. */
export const pasteInCell = EditorView.clipboardInputFilter.of((text, state) => {
  const isCell = /^[^|]*\n[^|]*$/.test(text) && rowAround(state, state.selection.main.from) !== null;
  return isCell ? text.trim().replace(/\s*\n\s*/g, ' ') : text;
});
