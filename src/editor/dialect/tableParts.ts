import type { SyntaxNode } from './noteParser';

/** The cells of a row of a table. Null for an empty one, which has no node of its own. */
export function cellsOf(row: SyntaxNode): (SyntaxNode | null)[] {
  const cells: (SyntaxNode | null)[] = [];
  let cell: SyntaxNode | null = null;
  let isOuterBar = true;
  for (let node = row.firstChild; node; node = node.nextSibling) {
    if (node.name === 'TableCell') cell = node;
    if (node.name !== 'TableDelimiter') continue;
    if (cell || !isOuterBar) cells.push(cell);
    cell = null;
    isOuterBar = false;
  }
  return cell ? [...cells, cell] : cells;
}

export type TableAlignment = 'left' | 'center' | 'right' | null;

/** How the columns of a table are set, by the row of dashes below its heads. */
export function tableAlignments(table: SyntaxNode, source: string): readonly TableAlignment[] {
  const dashes = table.getChild('TableDelimiter');
  if (!dashes) return [];
  const cells = source
    .slice(dashes.from, dashes.to)
    .trim()
    .replace(/^\||\|$/g, '')
    .split('|');
  return cells.map((cell) => alignmentOf(cell.trim()));
}

function alignmentOf(dashes: string): TableAlignment {
  if (dashes.endsWith(':')) return dashes.startsWith(':') ? 'center' : 'right';
  return dashes.startsWith(':') ? 'left' : null;
}
