import { batch, computed, type Signal, signal } from '@preact/signals';
import { noteMeta } from '../../bridge/indexLookups';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { stopAll } from '../../shared/stopAll';
import { beforePathMove } from '../../state/files/pathMoves';
import { type CellPos, firstCell, type GridSelection } from './cells';
import { clampCell, type Direction, moveCellCursor } from './cursor';
import { isPastEditableLimit, type LoadedSheetBook, loadSheetBook } from './sheetBook';
import { applySheetEdits, replaySheetUndo, type SheetOps, type SheetSteps, toastSheetChanged } from './sheetEdits';

/** What is being typed, and into which cell. */
export interface PendingEdit {
  readonly ref: CellPos;
  readonly text: string;
}

/** What a view holds of its file: the book as last loaded, the selection, the pending edit and the steps to undo. */
export class SheetSession {
  readonly loaded: Signal<LoadedSheetBook>;
  readonly editing = signal<PendingEdit | null>(null);
  private readonly tabIndex = signal(0);
  private readonly chosen = signal<GridSelection>({ anchor: firstCell, head: firstCell });
  private undo: SheetSteps = [];
  private redo: SheetSteps = [];

  /** Null while there is no worksheet. */
  readonly ops = computed((): SheetOps | null => {
    const { book, hash = null } = this.loaded.value;
    const tab = book?.tabs[Math.min(this.tabIndex.value, book.tabs.length - 1)];
    if (!book || !tab) return null;
    return {
      path: this.path,
      tab,
      hash,
      locked: this.readOnly || book.readOnly !== null || isPastEditableLimit(tab),
      setUndo: (change) => {
        this.undo = change(this.undo);
      },
      setRedo: (change) => {
        this.redo = change(this.redo);
      },
      reload: (afterOwnWrite) => this.reload(afterOwnWrite),
    };
  });

  /** Always within the worksheet, also after that has shrunk. */
  readonly selection = computed((): GridSelection => {
    const { anchor, head } = this.chosen.value;
    const extent = this.ops.value?.tab ?? { rows: 0, cols: 0 };
    return { anchor: clampCell(anchor, extent), head: clampCell(head, extent) };
  });

  constructor(
    private readonly path: string,
    private readonly readOnly: boolean,
  ) {
    this.loaded = signal(loadSheetBook(path));
  }

  /** Follows the file until the answered function is called. What is being typed is written before it could be lost. */
  start(): () => void {
    const save = () => this.commit('none');
    return stopAll([
      onVaultChanges((events) => {
        const { hash } = this.loaded.peek();
        const isLoaded = () => hash != null && hash === noteMeta(this.path)?.hash;
        if (events.some(({ path }) => path === this.path) && !isLoaded()) this.followOutsideChange();
      }),
      onPageLeaving(save),
      beforePathMove(save),
      save,
    ]);
  }

  readonly select = (selection: GridSelection): void => {
    this.chosen.value = selection;
  };

  readonly chooseTab = (index: number): void => {
    this.commit('none');
    if (this.editing.peek()) return;
    this.tabIndex.value = index;
    this.select({ anchor: firstCell, head: firstCell });
  };

  /** Without a text, the edit starts from what the cell holds. */
  readonly startEdit = (ref: CellPos, text: string | null): void => {
    this.select({ anchor: ref, head: ref });
    this.editing.value = { ref, text: text ?? this.ops.peek()?.tab.cells[ref.row]?.[ref.col] ?? '' };
  };

  readonly changeEdit = (text: string): void => {
    const edit = this.editing.peek();
    if (edit) this.editing.value = { ...edit, text };
  };

  readonly cancelEdit = (): void => {
    this.editing.value = null;
  };

  /** A text that the host refuses stays in its cell's field. */
  readonly commit = (direction: Direction | 'none'): void => {
    const [edit, ops] = [this.editing.peek(), this.ops.peek()];
    if (!edit || !ops) return;
    batch(() => {
      if (!applySheetEdits(ops, [{ ...edit.ref, text: edit.text }])) return;
      this.cancelEdit();
      if (direction === 'none') return;
      const next = moveCellCursor(edit.ref, direction, this.ops.peek()?.tab ?? ops.tab);
      this.select({ anchor: next, head: next });
    });
  };

  replay(isRedo: boolean): void {
    const ops = this.ops.peek();
    if (ops) replaySheetUndo(ops, isRedo ? this.redo : this.undo, isRedo ? this.undo : this.redo, isRedo);
  }

  /** What the cell under the open field holds. */
  private coveredText(): string {
    const ref = this.editing.peek()?.ref;
    return (ref && this.ops.peek()?.tab.cells[ref.row]?.[ref.col]) ?? '';
  }

  /** The field hides its cell, so the user is told when something else has come to lie under it. */
  private followOutsideChange(): void {
    const before = this.coveredText();
    this.reload(false);
    if (this.coveredText() !== before) toastSheetChanged();
  }

  private reload(afterOwnWrite: boolean): void {
    const loaded = loadSheetBook(this.path);
    if (!afterOwnWrite && loaded.hash !== this.loaded.peek().hash) [this.undo, this.redo] = [[], []];
    // A field in which nothing was typed follows its cell: left, it would write the old text over the new one.
    const isUntouched = this.editing.peek()?.text === this.coveredText();
    this.loaded.value = loaded;
    if (isUntouched) this.changeEdit(this.coveredText());
  }
}
