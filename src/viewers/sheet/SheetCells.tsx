import { render } from 'preact';
import { newElement } from '../../shared/html/newElement';
import { cellFlag } from '../../shared/worksheetNumbers';
import { type CellPos, indexesBetween, isCellInRange, isSameCell, selectionRect } from './cells';
import type { SheetGridProps } from './gridProps';
import { SheetCellInput } from './SheetCellInput';
import type { GridView, Span } from './useGridView';

interface DrawnRow {
  /** Of its columns. */
  span: Span;
  /** Its cell in the gutter. */
  readonly head: HTMLElement;
  readonly element: HTMLElement;
  /** By column. */
  readonly cells: Map<number, HTMLElement>;
}

export const cellId = ({ row, col }: CellPos): string => `orvu-cell-${row}-${col}`;

/** The value of an attribute that is "true" or absent. */
export const trueIf = (condition: unknown): 'true' | undefined => (condition ? 'true' : undefined);

/** The indexes of a span, and in its place one that has to stay although it lies outside. */
function indexesWith({ first, last }: Span, kept: number | undefined): readonly number[] {
  const indexes = indexesBetween(first, last);
  if (kept === undefined || (first <= kept && kept <= last)) return indexes;
  return kept < first ? [kept, ...indexes] : [...indexes, kept];
}

function create(parent: Element, className: string, role: string): HTMLElement {
  return parent.appendChild(newElement('div', { className, role }, ''));
}

function setText({ firstChild }: Element, text: string): void {
  if (firstChild && firstChild.nodeValue !== text) firstChild.nodeValue = text;
}

function setAttributes(element: Element, attributes: Readonly<Record<string, string | undefined>>): void {
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined) element.removeAttribute(name);
    else if (element.getAttribute(name) !== value) element.setAttribute(name, value);
  }
}

/**
 * Makes what is drawn that of the wanted indexes, and gives what is left over. What left the view is used for what enters
 * it, and stays where it is among the elements: that takes the browser far less than new ones.
 */
function follow<Drawn>(
  drawn: Map<number, Drawn>,
  wanted: readonly number[],
  make: () => Drawn,
  update: (drawn: Drawn, index: number, isNew: boolean) => void,
): readonly Drawn[] {
  const free: Drawn[] = [];
  for (const [index, one] of drawn) {
    if (wanted.includes(index)) continue;
    drawn.delete(index);
    free.push(one);
  }
  for (const index of wanted) {
    const known = drawn.get(index);
    const one = known ?? free.pop() ?? make();
    if (!known) drawn.set(index, one);
    update(one, index, !known);
  }
  return free;
}

function drawHead({ head, element }: DrawnRow, row: number, { selection }: SheetGridProps, view: GridView): void {
  const { top, bottom } = selectionRect(selection);
  head.style.top = element.style.top = `${row * view.rowHeight}px`;
  setText(head, String(row + 1));
  setAttributes(head, {
    'aria-rowindex': String(row + 1),
    'data-selected': trueIf(top <= row && row <= bottom),
  });
}

/** Puts elements into the order of their indexes. */
function sort(drawn: ReadonlyMap<number, Element>): void {
  let next: Element | null = null;
  for (const [, element] of [...drawn].sort(([a], [b]) => b - a)) {
    if (element.nextElementSibling !== next) element.parentElement?.insertBefore(element, next);
    next = element;
  }
}

const restMs = 200;

/**
 * The rows of a grid and their numbers, drawn without components: on a phone a frame of scrolling has no time for them.
 * Only the field of the edited cell is one.
 */
export class SheetCells {
  private readonly rows = new Map<number, DrawnRow>();
  private grid: SheetGridProps | null = null;
  private sizes = '';
  /** The cell that holds the field. */
  private edited: HTMLElement | null = null;
  /** The field that this drawing has closed. */
  private lastField: Element | null = null;
  private rest: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly body: Element,
    private readonly gutter: Element,
  ) {}

  draw(grid: SheetGridProps, view: GridView): void {
    const sizes = [view.rowHeight, view.colWidth, view.textScale, view.font].join();
    const isStale = grid !== this.grid || sizes !== this.sizes;
    [this.grid, this.sizes] = [grid, sizes];
    const ref = grid.editing?.ref;
    this.lastField = null;
    if (this.edited && this.edited.id !== (ref && cellId(ref))) this.closeField();

    const makeRow = (): DrawnRow => ({
      span: { first: 0, last: -1 },
      head: create(this.gutter, 'orvu-sheet-rowcell', 'rowheader'),
      element: create(this.body, 'orvu-sheet-row', 'row'),
      cells: new Map(),
    });
    const gone = follow(this.rows, indexesWith(view.rows, ref?.row), makeRow, (drawn, row, isNew) => {
      const span = view.colsIn(row);
      const isOther = isNew || isStale;
      if (!isOther && span.first === drawn.span.first && span.last === drawn.span.last) return;
      drawn.span = span;
      if (isOther) drawHead(drawn, row, grid, view);
      const { element, cells } = drawn;
      const makeCell = () => create(element, 'orvu-sheet-cell', 'gridcell');
      const cols = indexesWith(span, ref?.row === row ? ref.col : undefined);
      const goneCells = follow(cells, cols, makeCell, (cell, col, isNewCell) => {
        if (isNewCell || isStale) {
          cell.style.left = `${view.edge(col)}px`;
          cell.style.width = `${view.edge(col + 1) - view.edge(col)}px`;
        }
        if (isNewCell || isOther) this.drawCell(cell, { row, col }, grid, view);
      });
      for (const cell of goneCells) cell.remove();
    });
    for (const { head, element } of gone) {
      head.remove();
      element.remove();
    }
    clearTimeout(this.rest);
    this.rest = setTimeout(this.sort, restMs);
  }

  end(): void {
    clearTimeout(this.rest);
    this.closeField();
  }

  /** Screen readers go from cell to cell as these stand on the page. A field would lose the focus if it were moved. */
  private readonly sort = (): void => {
    if (this.edited) return;
    const rows = [...this.rows];
    sort(new Map(rows.map(([row, { head }]) => [row, head])));
    sort(new Map(rows.map(([row, { element }]) => [row, element])));
    for (const [, { cells }] of rows) sort(cells);
  };

  private closeField(): void {
    if (!this.edited) return;
    this.lastField = this.edited.firstElementChild;
    render(null, this.edited);
    this.edited.replaceChildren('');
    this.edited = null;
  }

  private drawCell(cell: HTMLElement, place: CellPos, grid: SheetGridProps, view: GridView): void {
    const { row, col } = place;
    const { tab, selection, editing, headerRow } = grid;
    const text = tab.display[row]?.[col] ?? '';
    const bits = tab.flags[row]?.[col] ?? 0;
    const isSelected = isCellInRange(selectionRect(selection), row, col);
    const isHead = isSameCell(selection.head, place);
    const isHeader = headerRow && row === 0;
    setAttributes(cell, {
      id: cellId(place),
      'aria-rowindex': String(row + 1),
      'aria-colindex': String(col + 1),
      'aria-selected': trueIf(isSelected),
      'data-orvu-numeric': bits & cellFlag.numeric ? '' : undefined,
      'data-formula': trueIf(bits & cellFlag.formula),
      'data-error': trueIf(bits & cellFlag.error),
      'data-active': trueIf(isHead),
      'data-range': trueIf(isSelected && !isHead),
      'data-header': trueIf(isHeader),
      'data-fits': trueIf(!isHeader && view.fits(text, col)),
    });
    if (!editing || !isSameCell(editing.ref, place)) {
      setText(cell, text);
      return;
    }
    if (this.edited !== cell) cell.replaceChildren();
    this.edited = cell;
    render(
      <SheetCellInput
        value={editing.text}
        isAllSelected={editing.isAllSelected}
        lastField={this.lastField}
        onChange={grid.onEditChange}
        onCommit={grid.onEditCommit}
        onCancel={grid.onEditCancel}
        onLeave={() => grid.onEditLeave(place)}
      />,
      cell,
    );
  }
}
