import type { EditorView } from '@codemirror/view';
import { addedCellLimit, tableCellLimit } from '../../shared/fileLimits';
import { newElement } from '../../shared/html/newElement';
import type { SyntaxNode } from '../dialect/noteParser';
import { cellsOf, type TableAlignment, tableAlignments } from '../dialect/tableParts';
import { widgetClass } from '../preview/previewClasses';
import { appendInlineNodes, type InlinePart, inlineMarkdownParts, type ResolveLink } from './inlineMarkdown';
import { SourceWidget } from './SourceWidget';

/** A table's own tree: `node.toTree()` of its node. */
type TableTree = ReturnType<SyntaxNode['toTree']>;

interface TableRow {
  readonly header: boolean;
  readonly cells: readonly InlinePart[];
}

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
    // Both sides are asked because either may be the drawn one. A widget that was not drawn has no
    // links on record and passes.
    return super.eq(other) && this.leadsWhereItDid() && other.leadsWhereItDid();
  }

  private leadsWhereItDid(): boolean {
    return [...this.links].every(([target, path]) => this.resolve(target) === path);
  }

  toDOM(view: EditorView): HTMLElement {
    const rows = tableRows(this.table, this.source, (target) => {
      const path = this.resolve(target);
      // A target without a note is recorded too, as null; otherwise a note created later would not
      // be noticed.
      this.links.set(target, path);
      return path;
    });
    const alignments = tableAlignments(this.table.topNode, this.source);
    const table = newElement('table', { className: 'orvu-table' });
    const headers = rows.filter(({ header }) => header);
    const others = rows.filter(({ header }) => !header);
    if (headers.length > 0) table.append(drawSection('thead', headers, alignments, view));
    // The limit is for body rows alone: the head is drawn whole and its cells are not counted.
    const drawn = others.slice(0, firstRows(others));
    if (drawn.length > 0) table.append(drawSection('tbody', drawn, alignments, view));
    if (drawn.length < others.length) {
      table.createCaption().textContent = `The first ${drawn.length} of ${others.length} rows. The source has them all.`;
    }
    return newElement('div', { className: widgetClass.table, dir: 'auto' }, table);
  }
}

/** How many rows are drawn: Chromium lays out all cells at once, in sight or not. */
function firstRows(rows: readonly TableRow[]): number {
  let cells = 0;
  // The index of the first row that goes over the limit is also the number of rows before it. Were
  // the limit 5, rows of two cells would count 2, 4, 6, so the third stops the search at index 2
  // and two rows are drawn. Rows are not cut in the middle.
  const end = rows.findIndex((row) => {
    cells += row.cells.length;
    return cells > tableCellLimit;
  });
  return end < 0 ? rows.length : end;
}

function drawSection(
  name: 'thead' | 'tbody',
  rows: readonly TableRow[],
  alignments: readonly TableAlignment[],
  view: EditorView,
): HTMLElement {
  const section = document.createElement(name);
  // One allowance for the whole section. Without it, a wide head over many short rows would
  // multiply into far more cells than the source holds.
  let cellsLeft = addedCellLimit;
  for (const { cells } of rows) {
    const row = document.createElement('tr');
    // Under three columns a row of one cell gets two more, while the allowance lasts. A row longer
    // than the head gives a negative difference, taken as 0, and keeps its extra cells, which have
    // no alignment.
    const added = Math.min(Math.max(alignments.length - cells.length, 0), cellsLeft);
    cellsLeft -= added;
    for (let column = 0; column < cells.length + added; column += 1) {
      const cell = document.createElement(name === 'thead' ? 'th' : 'td');
      cell.style.textAlign = alignments[column] ?? '';
      appendInlineNodes(cell, cells[column] ?? emptyCell, view);
      row.append(cell);
    }
    section.append(row);
  }
  return section;
}

function tableRows({ topNode }: TableTree, source: string, resolve: ResolveLink): readonly TableRow[] {
  // Positions in this tree and in `source` both count from the table's start, so the two must come
  // from the same table.
  const rows = [...topNode.getChildren('TableHeader'), ...topNode.getChildren('TableRow')];
  return rows.map((row) => ({
    header: row.name === 'TableHeader',
    cells: cellsOf(row).map((cell) => (cell ? inlineMarkdownParts(cell, source, resolve) : emptyCell)),
  }));
}

/**
 * One shared object for cells without text and for those added to short rows; it is only read.
 */
const emptyCell: InlinePart = { tag: null, cls: null, href: null, target: null, kids: [] };
