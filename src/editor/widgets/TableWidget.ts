import type { SyntaxNode } from '../dialect/noteParser';
import { widgetClass } from '../preview/previewClasses';
import { appendInlineNodes, type InlinePart, inlineMarkdownParts, type ResolveLink } from './inlineMarkdown';
import { SourceWidget } from './SourceWidget';

/** A table's own tree: `node.toTree()` of its node. */
type TableTree = ReturnType<SyntaxNode['toTree']>;

interface TableRow {
  readonly header: boolean;
  readonly cells: readonly InlinePart[];
}

type Alignment = 'left' | 'center' | 'right' | '';

/** A table of a note, read when it is drawn. */
export class TableWidget extends SourceWidget {
  /** What the links of the drawn table lead to. */
  private readonly links = new Map<string, string | null>();

  constructor(
    private readonly source: string,
    private readonly table: TableTree,
    private readonly resolve: ResolveLink,
  ) {
    super([source]);
  }

  override eq(other: TableWidget): boolean {
    return super.eq(other) && this.leadsWhereItDid() && other.leadsWhereItDid();
  }

  private leadsWhereItDid(): boolean {
    return [...this.links].every(([target, path]) => this.resolve(target) === path);
  }

  toDOM(): HTMLElement {
    const rows = tableRows(this.table, this.source, (target) => {
      const path = this.resolve(target);
      this.links.set(target, path);
      return path;
    });
    const alignments = tableAlignments(this.table, this.source);
    const table = document.createElement('table');
    table.className = 'orvu-table';
    const headers = rows.filter(({ header }) => header);
    const others = rows.filter(({ header }) => !header);
    if (headers.length > 0) table.append(drawSection('thead', headers, alignments));
    if (others.length > 0) table.append(drawSection('tbody', others, alignments));
    const box = document.createElement('div');
    box.className = widgetClass.table;
    box.dir = 'auto';
    box.append(table);
    return box;
  }
}

function drawSection(
  name: 'thead' | 'tbody',
  rows: readonly TableRow[],
  alignments: readonly Alignment[],
): HTMLElement {
  const section = document.createElement(name);
  for (const { cells } of rows) {
    const row = document.createElement('tr');
    const columns = Math.max(cells.length, alignments.length);
    for (let column = 0; column < columns; column += 1) {
      const cell = document.createElement(name === 'thead' ? 'th' : 'td');
      cell.style.textAlign = alignments[column] ?? '';
      appendInlineNodes(cell, cells[column] ?? emptyCell);
      row.append(cell);
    }
    section.append(row);
  }
  return section;
}

function tableRows({ topNode }: TableTree, source: string, resolve: ResolveLink): readonly TableRow[] {
  const rows = [...topNode.getChildren('TableHeader'), ...topNode.getChildren('TableRow')];
  return rows.map((row) => ({
    header: row.name === 'TableHeader',
    cells: cellsOf(row).map((cell) => (cell ? inlineMarkdownParts(cell, source, resolve) : emptyCell)),
  }));
}

const emptyCell: InlinePart = { tag: null, cls: null, href: null, target: null, kids: [] };

/** The cells of a row; null for an empty one, which has no node of its own. */
function cellsOf(row: SyntaxNode): (SyntaxNode | null)[] {
  const cells: (SyntaxNode | null)[] = [];
  let current: SyntaxNode | null = null;
  for (let child = row.firstChild; child; child = child.nextSibling) {
    if (child.name === 'TableCell') current = child;
    else if (child.from > row.from) {
      cells.push(current);
      current = null;
    }
  }
  return current ? [...cells, current] : cells;
}

/** How the columns are set, by the row of dashes below the heads. */
function tableAlignments({ topNode }: TableTree, source: string): readonly Alignment[] {
  const dashes = topNode.getChild('TableDelimiter');
  if (!dashes) return [];
  const cells = source
    .slice(dashes.from, dashes.to)
    .trim()
    .replace(/^\||\|$/g, '')
    .split('|');
  return cells.map((cell) => alignmentOf(cell.trim()));
}

function alignmentOf(dashes: string): Alignment {
  if (dashes.endsWith(':')) return dashes.startsWith(':') ? 'center' : 'right';
  return dashes.startsWith(':') ? 'left' : '';
}
