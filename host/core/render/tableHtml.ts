/*
 * Turns a parsed table into an HTML string inside a box that carries the caller's attributes. The
 * header fixes the number of columns, and rowHtml fits the rows to it, while the caller's write
 * fills the cells that exist.
 */
import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { cellsOf, tableAlignments } from '../../../src/editor/dialect/tableParts';
import { addedCellLimit } from '../../../src/shared/fileLimits';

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
  const styles = tableAlignments(node, text).map((side) => (side ? ` style="text-align: ${side}"` : ''));
  // Shared by all rows, so the limit holds for the table as a whole.
  let added = 0;

  function rowHtml(row: SyntaxNode, element: 'td' | 'th'): string {
    const cells = cellsOf(row).slice(0, columns);
    // With three header cells, a row of one gets two empty ones until the limit is used up; later
    // rows stay short.
    while (cells.length < columns && added++ < addedCellLimit) cells.push(null);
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
