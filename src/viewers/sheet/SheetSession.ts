import { batch, computed, effect, type Signal, signal } from '@preact/signals';
import { noteMeta } from '../../bridge/indexLookups';
import type { CellEdit, SheetStructuralEdit, SheetTab } from '../../bridge/records/sheets';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { retryMs } from '../../editor/autosave/unsavedTexts';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { movedPath } from '../../shared/pathParts';
import { stopAll } from '../../shared/stopAll';
import { beforePathMove, onPathMoved } from '../../state/files/pathMoves';
import { isGone, RenameDetector } from '../../state/files/RenameDetector';
import { cellFollower, placeFollower } from './cellFollower';
import { type CellPos, firstCell, type GridSelection, isSameCell } from './cells';
import { hasSameTexts, withTexts } from './cellTexts';
import { clampCell, type Direction, moveCellCursor } from './cursor';
import { bookPrefetcher, isPastEditableLimit, type LoadedSheetBook, loadSheetBook } from './sheetBook';
import {
  applySheetEdits,
  followSteps,
  replaySheetUndo,
  type SheetOps,
  type SheetSteps,
  toastSheetChanged,
  toastSheetFailure,
  toastSheetProblem,
} from './sheetEdits';

/** What is being typed, and into which cell. */
export interface PendingEdit {
  readonly ref: CellPos;
  readonly text: string;
  /** Why it isn't written as the field is left: the host refused, or others have changed or removed the cell. */
  readonly held?: 'refused' | 'changed' | 'lost' | undefined;
  /** The on-screen keyboard is up for it, and would go with the field. */
  readonly byFinger?: boolean;
  /** The cell was reached by Enter, and what is typed takes the place of its text. */
  readonly isAllSelected?: boolean;
}

const unwrittenTexts = {
  refused: 'the file could not be saved',
  changed: 'its cell was changed by others',
  lost: 'its cell was removed by others',
} as const;

/** What a view holds of its file: the book as last loaded, the selection, the pending edit and the steps to undo. */
export class SheetSession {
  readonly loaded: Signal<LoadedSheetBook>;
  readonly editing = signal<PendingEdit | null>(null);
  /** Null for the first; others may move the worksheets. */
  private readonly tabName = signal<string | null>(null);
  private readonly chosen = signal<GridSelection>({ anchor: firstCell, head: firstCell });
  private undo: SheetSteps = [];
  private redo: SheetSteps = [];
  private changesByOthers = 0;
  private readonly place: Signal<string>;
  private readonly renameDetector = new RenameDetector(() => this.look());

  /** Null while there is no worksheet. */
  readonly ops = computed((): SheetOps | null => {
    const { book, hash = null } = this.loaded.value;
    const tab = book?.tabs.find(({ name }) => name === this.tabName.value) ?? book?.tabs[0];
    if (!book || !tab) return null;
    return {
      path: this.place.value,
      tab,
      hash,
      locked: this.readOnly || book.readOnly !== null || isPastEditableLimit(tab),
      setUndo: (change) => {
        this.undo = change(this.undo);
      },
      setRedo: (change) => {
        this.redo = change(this.redo);
      },
      reload: (written) => this.reload(written),
    };
  });

  /** Always within the worksheet, also after that has shrunk. */
  readonly selection = computed((): GridSelection => {
    const { anchor, head } = this.chosen.value;
    const extent = this.ops.value?.tab ?? { rows: 0, cols: 0 };
    return { anchor: clampCell(anchor, extent), head: clampCell(head, extent) };
  });

  constructor(
    path: string,
    private readonly readOnly: boolean,
  ) {
    this.place = signal(path);
    this.loaded = signal(loadSheetBook(path, bookPrefetcher.fetch));
  }

  /** Follows the file, whoever moves it. */
  get path(): string {
    return this.place.peek();
  }

  /** Follows the file until the answered function is called. What is being typed is written before it could be lost. */
  start(): () => void {
    const save = () => this.commit('none');
    const leave = () => {
      save();
      const { text, held } = this.editing.peek() ?? {};
      if (held) toastSheetProblem(`“${text}” was not written: ${unwrittenTexts[held]}.`);
    };
    return stopAll([
      onVaultChanges((events) => {
        const { hash } = this.loaded.peek();
        const isLoaded = () => hash != null && hash === noteMeta(this.path)?.hash;
        if (this.renameDetector.isRunning || (events.some(({ path }) => path === this.path) && !isLoaded()))
          this.look();
      }),
      onPathMoved((from, to) => {
        this.place.value = movedPath(this.path, from, to);
      }),
      () => this.renameDetector.end(),
      onPageLeaving(save),
      beforePathMove(save),
      effect(() => {
        if (!this.loaded.value.error && this.editing.value?.held !== 'refused') return;
        const timer = setInterval(this.tryAgain, retryMs);
        return () => clearInterval(timer);
      }),
      leave,
    ]);
  }

  /** A file that is gone may be somewhere else, now or in a moment. Until then its book stays. */
  private look(): void {
    const { path } = this;
    const { hash } = this.loaded.peek();
    if (!isGone(path)) this.renameDetector.end();
    else if (this.renameDetector.look({ path, texts: [], hash }, false) === 'sought') return;
    this.reload();
  }

  /** For a file that could not be read, or a text that could not be written. */
  private readonly tryAgain = (): void => {
    if (this.loaded.peek().error) this.reload();
    else this.commit('none', () => {});
  };

  /** Not while a field is open whose text can't be written: it would lie over one cell and seem to belong to another. */
  readonly select = (selection: GridSelection): void => {
    if (this.leaveField()) this.chosen.value = selection;
  };

  readonly chooseTab = (tab: SheetTab): void => {
    if (!this.leaveField()) return;
    this.tabName.value = tab.name;
    this.select({ anchor: firstCell, head: firstCell });
  };

  /** False also when the sheet turned out to be another one by now: what was pressed may have moved. */
  private leaveField(): boolean {
    const { changesByOthers } = this;
    this.commit('none');
    return this.editing.peek() === null && changesByOthers === this.changesByOthers;
  }

  /** Without a text, the edit starts from what the cell holds. */
  readonly startEdit = (ref: CellPos, text: string | null, byFinger = false, isAllSelected = false): void => {
    if (!this.leaveField()) return;
    this.select({ anchor: ref, head: ref });
    const present = this.ops.peek()?.tab.cells[ref.row]?.[ref.col] ?? '';
    this.editing.value = { ref, text: text ?? present, byFinger, isAllSelected };
  };

  readonly changeEdit = (text: string): void => {
    const edit = this.editing.peek();
    // What is typed on is not tried until it is done.
    const held = edit?.held === 'refused' ? undefined : edit?.held;
    if (edit) this.editing.value = { ...edit, text, held, isAllSelected: false };
  };

  readonly cancelEdit = (): void => {
    this.editing.value = null;
  };

  /** A field also loses the focus when its cell has moved, and another field goes on with its text. */
  readonly leaveCell = (cell: CellPos): void => {
    const edit = this.editing.peek();
    if (edit && isSameCell(edit.ref, cell)) this.commit('none');
  };

  /** For a text that has lost its cell: the one under its field takes it. */
  readonly writeHere = (): void => {
    const edit = this.editing.peek();
    if (edit) this.editing.value = { ...edit, held: undefined };
    this.commit('none');
  };

  /** A text that the host refuses stays in its cell's field; over what others have written only Enter puts it. */
  readonly commit = (direction: Direction | 'none', tell = toastSheetFailure): void => {
    const [edit, ops] = [this.editing.peek(), this.ops.peek()];
    if (!edit || !ops || edit.held === 'lost') return;
    if (edit.held === 'changed' && direction !== 'down' && direction !== 'up') return;
    batch(() => {
      if (!applySheetEdits(ops, [{ ...edit.ref, text: edit.text }], tell)) {
        const present = this.editing.peek();
        if (!present || present.held) return;
        // The file had changed, and the field has followed its cell.
        if (this.ops.peek()?.hash !== ops.hash) this.commit(direction, tell);
        else this.editing.value = { ...present, held: 'refused' };
        return;
      }
      this.cancelEdit();
      if (direction === 'none') return;
      const next = moveCellCursor(edit.ref, direction, this.ops.peek()?.tab ?? ops.tab);
      // With a finger, one value after the other is typed without a tap in between.
      if (edit.byFinger && !isSameCell(next, edit.ref)) this.startEdit(next, null, true, true);
      else this.select({ anchor: next, head: next });
    });
  };

  replay(isRedo: boolean): void {
    const ops = this.ops.peek();
    if (ops) replaySheetUndo(ops, isRedo ? this.redo : this.undo, isRedo ? this.undo : this.redo, isRedo);
  }

  private reload(written?: readonly CellEdit[] | SheetStructuralEdit): void {
    const loaded = loadSheetBook(this.path);
    // A host may have no hash for a sheet: then its texts tell.
    const isChanged = loaded.hash === null || loaded.hash !== this.loaded.peek().hash;
    const cells = this.ops.peek()?.tab.cells;
    this.loaded.value = loaded;
    const after = this.ops.peek()?.tab.cells;
    if (!cells || !isChanged || typeof written === 'string') return;
    const before = withTexts(cells, written ?? []);
    // Others may have written right after this page did.
    const isCompared = written !== undefined || loaded.hash === null;
    if (isCompared && after && hasSameTexts(before, withTexts(after, written ?? []))) return;
    this.changesByOthers++;
    if (after) batch(() => this.followCells(before, after));
    else [this.undo, this.redo] = [[], []];
  }

  /** After a change by others, selection, field and steps stay with the contents that they were put on, wherever those stand now. */
  private followCells(before: SheetTab['cells'], after: SheetTab['cells']): void {
    const placeOf = placeFollower(before, after);
    const follow = cellFollower(before, after, placeOf);
    const tab = this.ops.peek()?.tab.name ?? '';
    [this.undo, this.redo] = [followSteps(this.undo, tab, follow), followSteps(this.redo, tab, follow)];
    const { anchor, head } = this.chosen.peek();
    this.chosen.value = { anchor: placeOf(anchor) ?? anchor, head: placeOf(head) ?? head };
    const edit = this.editing.peek();
    if (!edit) return;
    const place = placeOf(edit.ref);
    const ref = place ?? edit.ref;
    const [old, present] = [before[edit.ref.row]?.[edit.ref.col] ?? '', after[ref.row]?.[ref.col] ?? ''];
    // Nothing was typed yet: left, the field would write the old text over the new one.
    if (place && edit.text === old) this.editing.value = { ...edit, ref, text: present };
    else if (place?.isSame && present === old) this.editing.value = { ...edit, ref };
    else {
      this.editing.value = { ...edit, ref, held: place?.isSame && edit.held !== 'lost' ? 'changed' : 'lost' };
      toastSheetChanged();
    }
  }
}
