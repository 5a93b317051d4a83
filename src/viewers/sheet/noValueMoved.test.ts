/**
 * Two devices have one sheet open. One writes in cells and inserts and removes rows and columns; on the other somebody
 * types, leaves fields half-way and undoes, all at random. Each typed word tells the row and the column that it was meant
 * for, and has to stand there for as long as it is in the file. More runs, or others:
 *
 *     VITE_RUNS=20000 VITE_SEED=1234 npm test -- noValueMoved
 */
import '../../../tests/support/fakeTimers';
import { expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { SeededRandom } from '../../../tests/support/seededRandom';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { type CellPos, firstCell } from './cells';
import { SheetSession } from './SheetSession';

const runs = Number(import.meta.env.VITE_RUNS ?? 200);
const seed = Number(import.meta.env.VITE_SEED ?? 1);
const stepsOfOneRun = 40;

type Cells = readonly (readonly string[])[];

/** Its row holds the names of the columns, its column those of the rows. */
const corner = 'names';

function cornerOf(cells: Cells): CellPos {
  const row = cells.findIndex((line) => line.includes(corner));
  return { row, col: cells[row]?.indexOf(corner) ?? -1 };
}

/** The names of a cell's row and column. Beyond the data there are none. */
function homeOf(cells: Cells, { row, col }: CellPos): string {
  const names = cornerOf(cells);
  return `${cells[row]?.[names.col] ?? ''}/${cells[names.row]?.[col] ?? ''}`;
}

/** A sheet on two devices. Nobody writes over its names. */
class Run {
  readonly session: SheetSession;
  readonly #stop: () => void;
  #made = 0;

  constructor(
    readonly path: string,
    readonly random: SeededRandom,
  ) {
    host.files.write(path, `${corner},A,B,C\nra,1,2,=B2\nrb,1,,2\nrc,1,2,=B4+1\nrd,,,1\n`);
    this.session = new SheetSession(path, false);
    this.#stop = this.session.start();
  }

  /** Perhaps below the data. */
  #anyCell(cells: Cells): CellPos | null {
    const names = cornerOf(cells);
    const cell = { row: this.random.below(cells.length + 1), col: this.random.below(cells[names.row]?.length ?? 1) };
    return cell.row === names.row || cell.col === names.col ? null : cell;
  }

  changeOutside(): void {
    const cells = this.inFile();
    const names = cornerOf(cells);
    const { row, col } = this.#anyCell(cells) ?? names;
    const newCol = col + this.random.below(2);
    const write = (at: CellPos, text: string) => other.call('sheetSetMany', [this.path, '', [{ ...at, text }]]);
    const restructure = (edit: string, index: number) => other.call('sheetStructural', [this.path, '', edit, index]);
    switch (this.random.pick(['write', 'write', 'insert-row', 'insert-col', 'remove-row', 'remove-col'])) {
      case 'insert-row':
        restructure('insert-row', row);
        write({ row, col: names.col }, `r${++this.#made}`);
        break;
      case 'insert-col':
        restructure('insert-col', newCol);
        write({ row: names.row, col: newCol }, `C${++this.#made}`);
        break;
      case 'remove-row':
        if (row !== names.row) restructure('remove-row', row);
        break;
      case 'remove-col':
        if (col !== names.col) restructure('remove-col', col);
        break;
      default:
        if (col !== names.col && cells[row]?.[names.col]) write({ row, col }, this.random.pick(['', '1', '2']));
    }
  }

  type(): void {
    const cells = this.#inView();
    const cell = this.#anyCell(cells);
    if (!cell) return;
    this.session.startEdit(cell, null);
    // Else the field before is still open.
    if (!this.session.editing.peek()?.held) this.session.changeEdit(this.#wordFor(homeOf(cells, cell)));
  }

  enter(): void {
    this.session.commit('down');
  }

  /** Whoever is told that the cell is gone, and writes all the same, means what now lies under the field. */
  writeHere(): void {
    const edit = this.session.editing.peek();
    if (edit?.held !== 'lost') return;
    const cells = this.#inView();
    const names = cornerOf(cells);
    if (edit.ref.row === names.row || edit.ref.col === names.col) this.session.cancelEdit();
    else this.session.changeEdit(this.#wordFor(homeOf(cells, edit.ref)));
    this.session.writeHere();
  }

  #wordFor(home: string): string {
    return `word${++this.#made}@${home}`;
  }

  #inView(): Cells {
    return this.session.ops.peek()?.tab.cells ?? [];
  }

  inFile(): Cells {
    return host.files
      .read(this.path)
      .trimEnd()
      .split('\n')
      .map((line) => line.split(','));
  }

  /** Words that stand in another row or column than they were typed for, with where they are. */
  movedWords(): string[] {
    const cells = this.inFile();
    const words = cells.flatMap((line, row) => line.map((text, col) => ({ text, home: homeOf(cells, { row, col }) })));
    return words.flatMap(({ text, home }) =>
      text.includes('@') && !text.endsWith(`@${home}`) ? [`${text} in ${home}`] : [],
    );
  }

  end(): void {
    this.#stop();
    vi.advanceTimersByTime(1000);
    host.files.remove(this.path);
  }
}

const other = host.connectAnother(null, () => {});

/** What may happen, with how often. */
const acts: Readonly<Record<string, readonly [often: number, act: (run: Run) => void]>> = {
  type: [10, (run) => run.type()],
  enter: [5, (run) => run.enter()],
  writeHere: [3, (run) => run.writeHere()],
  tapElsewhere: [5, ({ session }) => session.select({ anchor: firstCell, head: firstCell })],
  escape: [1, ({ session }) => session.cancelEdit()],
  undo: [4, ({ session }) => session.replay(false)],
  redo: [2, ({ session }) => session.replay(true)],
  changeOutside: [8, (run) => run.changeOutside()],
  beQuicker: [3, (run) => host.before(run.random.pick(['sheetSetMany', 'meta']), () => run.changeOutside())],
  hearOfIt: [10, () => vi.advanceTimersByTime(1000)],
};

setVaultSettings(host.initOptions());

test('no value ever lands in another row or column', { timeout: 600_000 }, () => {
  const names = Object.entries(acts).flatMap(([name, [often]]) => Array<string>(often).fill(name));
  for (let number = seed; number < seed + runs; number++) {
    host.reset();
    host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
    const run = new Run(`run${number}.csv`, new SeededRandom(number * 7919));
    const steps: string[] = [];
    while (steps.length < stepsOfOneRun) {
      const step = names[run.random.below(names.length)] ?? '';
      steps.push(step);
      acts[step]?.[1](run);
      expect(run.movedWords(), `seed ${number}: ${steps.join(' ')}`).toEqual([]);
    }
    run.end();
  }
});
