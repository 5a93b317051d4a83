/**
 * Somebody scrolls a sheet, taps and types, while others insert, remove, sort and write, all at random. After each step
 * every cell on the screen has to stand in its place and show what the file holds there. More runs, or others:
 *
 *     VITE_RUNS=500 VITE_SEED=1234 npm test -- everyCellInItsPlace
 */
import { beforeAll, expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { startPage } from '../../../tests/support/testPage';
import { orvuContent } from '../../shell/orvuContent';
import { setSheetSettings } from '../../state/explorer/layoutEntries';
import { indexesBetween } from './cells';
import '../../design/sheets/app.css';

/**
 * To repeat a failed run alone, set VITE_SEED to the seed in its message and VITE_RUNS to 1.
 */
const runs = Number(import.meta.env.VITE_RUNS ?? 3);
const seed = Number(import.meta.env.VITE_SEED ?? 1);
const stepsOfOneRun = 40;
/**
 * In pixels, and they have to agree with what the grid draws: `wrong` works out from them where
 * each cell belongs.
 */
const [rowHeight, colWidth, gutterWidth] = [34, 128, 52];

/** Each text starts with the names of its row and its column, and nobody changes those. */
type Names = readonly [row: string, col: string];
/**
 * "12/3 and on" gives "12" and "/3". The column's name keeps its slash, so a row's number and a
 * column's name can simply be joined. What is added at the end of a text changes neither.
 */
const namesOf = (text: string): Names => [/^\d+/.exec(text)?.[0] ?? '', /\/\d+/.exec(text)?.[0] ?? ''];

/**
 * One sheet file shown on the page, with the acts that can befall it and two checks: `wrong`
 * compares the screen with the file, and `moved` looks at the file alone. All chance comes from
 * the one `random`, so one more draw anywhere changes everything that follows it.
 */
class Run {
  /**
   * A copy of the widths that were set, from which `wrong` works out the columns' edges.
   */
  readonly widths: Record<number, number> = {};
  /**
   * Inserted lines are named from 1001 on, well above the names that a sheet starts with, so no
   * name is given twice.
   */
  #made = 1000;

  constructor(
    readonly path: string,
    readonly random: SeededRandom,
  ) {
    const [rows, cols] = [1 + random.below(300), 1 + random.below(30)];
    // Written before the mount, so that the page finds a file to open.
    this.#write(indexesBetween(1, rows).map((row) => indexesBetween(1, cols).map((col) => this.#textFor(row, col))));
    orvuContent.mount({ path, surface: 'sheet', editable: true });
  }

  get #scroller(): Element {
    return one('.orvu-sheet-scroll');
  }

  #textFor = (row: number, col: number) => `${row}/${col}${this.random.below(9) ? '' : ' and on'.repeat(6)}`;

  /**
   * Splitting at commas is enough, as no text here holds a comma, a quote or a line break.
   */
  file(): string[][] {
    const lines = host.files.read(this.path).trimEnd().split('\n');
    return lines.map((line) => line.split(','));
  }

  #write(cells: readonly (readonly string[])[]): void {
    host.files.write(this.path, `${cells.map((line) => line.join()).join('\n')}\n`);
  }

  scroll(far: boolean): void {
    // Goes either way: a size of 500 moves by -250 up to about 250.
    const by = (size: number) => this.random.below(size) - size / 2;
    if (far) this.#scroller.scrollTo(this.random.below(4000), this.random.below(10_000));
    else this.#scroller.scrollBy(by(500), by(900));
  }

  /** Presses any place, and adds to the text that is seen there. */
  async type(): Promise<void> {
    const { left, top, width, height } = this.#scroller.getBoundingClientRect();
    // Starts beyond the gutter, as `y` does below the header, and stays clear of the far edges, so
    // that the point lies over cells.
    const x = left + gutterWidth + this.random.below(width - gutterWidth - 20);
    const y = top + rowHeight + this.random.below(height - rowHeight - 20);
    const cell = document.elementFromPoint(x, y)?.closest('.orvu-sheet-cell');
    const seen = cell?.textContent;
    // Empty cells are left alone: a "+" by itself would have no names, and `moved` would report
    // it.
    if (!seen) return;
    for (const type of ['pointerdown', 'pointerup'])
      cell.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse' }));
    // Gives the page a frame to take in the selection before F2 opens the field, and then another
    // to draw that field.
    await new Promise(requestAnimationFrame);
    one('.orvu-sheet-grid').dispatchEvent(new KeyboardEvent('keydown', { key: 'F2', bubbles: true }));
    await new Promise(requestAnimationFrame);
    const field = document.querySelector<HTMLInputElement>('.orvu-sheet-input');
    // After a change that wasn't heard of yet the press selects nothing.
    if (!field || field.value !== seen) return;
    // Setting the value fires no event, so the input event is sent by hand. Nothing is committed
    // here, so changes from outside can come while the edit is open.
    field.value = `${seen}+`;
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  }

  key(key: string, ctrlKey = false): void {
    const field = document.querySelector('.orvu-sheet-input');
    // Goes to the open field if there is one, as a real key press would, and else to the grid.
    (field ?? one('.orvu-sheet-grid')).dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true }));
  }

  changeOutside(): void {
    const cells = this.file();
    const [row, col] = [this.random.below(cells.length), this.random.below(cells[0]?.length ?? 1)];
    const names = (line: readonly string[] | undefined) => (line ?? []).map(namesOf);
    // Counted up whichever change is picked, so numbers may be left out but never repeated.
    const made = ++this.#made;
    const insertRow = () =>
      cells.splice(
        row,
        0,
        names(cells[0]).map(([, name]) => `${made}${name}`),
      );
    // The counterpart of a new row: each line keeps its own number and gets the new column's name,
    // such as "7/1001".
    const insertCol = () => cells.map((line) => line.splice(col, 0, `${namesOf(line[0] ?? '')[0]}/${made}`));
    // The last row stays, as does the last column, since the other changes take their names from
    // the cells that are there.
    const removeRow = () => cells.length > 1 && cells.splice(row, 1);
    const removeCol = () => (cells[0]?.length ?? 0) > 1 && cells.map((line) => line.splice(col, 1));
    // Reversing stands in for a sort: it moves whole rows and leaves their texts together.
    const sort = () => cells.reverse();
    const write = () => cells[row]?.splice(col, 1, `${cells[row]?.[col]}!`);
    // `write` is listed twice to make it twice as likely as each other change.
    this.random.pick<() => unknown>([insertRow, insertCol, removeRow, removeCol, sort, write, write])();
    this.#write(cells);
  }

  resize(): void {
    this.widths[this.random.below(10)] = 40 + this.random.below(300);
    // Passes a copy, so that later changes to `widths` don't reach into settings that were already
    // stored.
    setSheetSettings(this.path, { widths: { ...this.widths } });
  }

  /** Texts that were written into another row or column than that in which they were seen. */
  moved(): string[] {
    const cells = this.file();
    // The first cell of each row and of each column says what the line is called. A "7/2+" in a
    // row that starts with "5/1" is reported.
    const [rowNames, colNames] = [
      cells.map((line) => namesOf(line[0] ?? '')[0]),
      (cells[0] ?? []).map((text) => namesOf(text)[1]),
    ];
    return cells.flatMap((line, row) =>
      line.filter((text, col) => {
        const [ofRow, ofCol] = namesOf(text);
        return ofRow !== rowNames[row] || ofCol !== colNames[col];
      }),
    );
  }

  /** What is wrong on the screen. */
  wrong(): string[] {
    // Faults are gathered and not thrown, so that the test can ask again until the page has caught
    // up and the list is empty.
    const cells = this.file();
    // The left edge of a column is the sum of the widths before it: 0 for column 0, and 256 for
    // column 2 if no width was set.
    const edge = (col: number) =>
      indexesBetween(0, col - 1).reduce((sum, at) => sum + (this.widths[at] ?? colWidth), 0);
    const drawn = new Map<string, Element>();
    const wrong: string[] = [];
    const origin = one('.orvu-sheet-body').getBoundingClientRect();
    for (const cell of document.querySelectorAll('.orvu-sheet-cell')) {
      // The aria indexes count from 1, the ids and the file's cells from 0.
      const [row, col] = ['aria-rowindex', 'aria-colindex'].map((name) => Number(cell.getAttribute(name)) - 1) as [
        number,
        number,
      ];
      // A cell with an open field holds what is being typed, which may differ from the file, so
      // only its place is checked.
      const text = cell.querySelector('input') ? null : cell.textContent;
      const { left, top, width } = cell.getBoundingClientRect();
      // Measured from the body, which scrolls along with the cells, so the scroll position drops
      // out.
      const at = [left - origin.left, top - origin.top, width].map(Math.round).join();
      if (drawn.has(cell.id)) wrong.push(`${cell.id} twice`);
      if (cell.id !== `orvu-cell-${row}-${col}`) wrong.push(`${cell.id} is said to be ${row} ${col}`);
      if (text !== null && text !== (cells[row]?.[col] ?? ''))
        wrong.push(`${cell.id} shows ${text} for ${cells[row]?.[col]}`);
      if (at !== [edge(col), row * rowHeight, edge(col + 1) - edge(col)].join()) wrong.push(`${cell.id} is at ${at}`);
      drawn.set(cell.id, cell);
    }
    const { left, top, right, bottom } = this.#scroller.getBoundingClientRect();
    // Looks at nine points of the visible area. If the topmost element there is the canvas, the
    // body or a bare row, a cell that should cover it wasn't drawn.
    for (const x of [left + gutterWidth + 1, (left + right) / 2, right - 20])
      for (const y of [top + rowHeight + 1, (top + bottom) / 2, bottom - 20])
        if (document.elementFromPoint(x, y)?.matches('.orvu-sheet-canvas, .orvu-sheet-body, .orvu-sheet-row'))
          wrong.push(`nothing at ${x} ${y}`);
    return wrong;
  }
}

function one(selector: string): HTMLElement {
  const element = document.querySelector<HTMLElement>(selector);
  if (!element) throw new Error(`No ${selector}`);
  return element;
}

/** What may happen, with how often. */
const acts: Readonly<Record<string, readonly [often: number, act: (run: Run) => unknown]>> = {
  scroll: [10, (run) => run.scroll(false)],
  fling: [5, (run) => run.scroll(true)],
  type: [10, (run) => run.type()],
  // Over what others have changed Enter writes anywhere.
  enter: [5, (run) => run.key(document.querySelector('.orvu-sheet-held') ? 'Escape' : 'Enter')],
  escape: [1, (run) => run.key('Escape')],
  undo: [3, (run) => run.key('z', true)],
  changeOutside: [6, (run) => run.changeOutside()],
  resize: [1, (run) => run.resize()],
};

beforeAll(startPage);

test('every cell on the screen is in its place and shows what the file holds there', { timeout: 600_000 }, async () => {
  // Each name is repeated as often as its weight says, so an even pick among the 41 entries gives
  // "scroll" 10 times in 41.
  const names = Object.entries(acts).flatMap(([name, [often]]) => Array<string>(often).fill(name));
  for (let number = seed; number < seed + runs; number++) {
    // Each run has its own file and its own random numbers, both derived from `number`, so it
    // doesn't depend on the runs before it.
    const run = new Run(`run${number}.csv`, new SeededRandom(number * 7919));
    // The first step waits until the sheet is drawn completely.
    await expect.poll(() => run.wrong()).toEqual([]);
    const steps: string[] = [];
    while (steps.length < stepsOfOneRun) {
      const step = names[run.random.below(names.length)] ?? '';
      steps.push(step);
      // Only `type` returns a promise; awaiting the others does no harm.
      await acts[step]?.[1](run);
      // Some steps come before the page has heard of the last one.
      if (run.random.below(3) === 0) continue;
      // The steps so far go into the message, so a failure shows what led to it.
      const told = `seed ${number}: ${steps.join(' ')}`;
      await expect.poll(() => run.wrong(), { message: told, interval: 16 }).toEqual([]);
      expect(run.moved(), told).toEqual([]);
    }
  }
});
