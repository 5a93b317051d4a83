import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';

/** Cells that a table gets where its rows are shorter than its head. */
const mostAdded = 10_000;

/** A table as it is written, without the last row when that is only the name of the table. */
export function tableHtml(
  node: SyntaxNode,
  text: string,
  attributes: string,
  isName: (row: SyntaxNode) => boolean,
  write: (cell: SyntaxNode) => string,
): string {
  const header = node.getChild('TableHeader');
  const columns = header ? cellsOf(header).length : 0;
  const styles = alignments(node, text).map((side) => (side ? ` style="text-align: ${side}"` : ''));
  let added = 0;

  function rowHtml(row: SyntaxNode, element: 'td' | 'th'): string {
    const cells = cellsOf(row).slice(0, columns);
    while (cells.length < columns && added++ < mostAdded) cells.push(null);
    const html = cells.map((cell, column) => {
      return `<${element}${styles[column] ?? ''}>${cell ? write(cell) : ''}</${element}>`;
    });
    return `<tr>${html.join('')}</tr>`;
  }

  const rows = node.getChildren('TableRow').filter((row) => !isName(row));
  const head = header ? `<thead>${rowHtml(header, 'th')}</thead>` : '';
  const body = rows.map((row) => rowHtml(row, 'td')).join('');
  const table = `<table class="orvu-table">${head}${body && `<tbody>${body}</tbody>`}</table>`;
  // Wide tables scroll in their box.
  return `<div class="orvu-table-box"${attributes}>${table}</div>`;
}

/** Null for empty ones, which the tree leaves out. */
function cellsOf(row: SyntaxNode): (SyntaxNode | null)[] {
  const cells: (SyntaxNode | null)[] = [];
  let cell: SyntaxNode | null = null;
  let isFirst = true;
  for (let node = row.firstChild; node; node = node.nextSibling) {
    if (node.name === 'TableCell') cell = node;
    if (node.name !== 'TableDelimiter') continue;
    if (cell || !isFirst) cells.push(cell);
    cell = null;
    isFirst = false;
  }
  return cell ? [...cells, cell] : cells;
}

function alignments(table: SyntaxNode, text: string): (string | null)[] {
  const line = table.getChild('TableDelimiter');
  const columns = line
    ? text
        .slice(line.from, line.to)
        .trim()
        .replace(/^\||\|$/g, '')
        .split('|')
    : [];
  return columns.map((column) => {
    const marks = column.trim();
    if (marks.endsWith(':')) return marks.startsWith(':') ? 'center' : 'right';
    return marks.startsWith(':') ? 'left' : null;
  });
}
