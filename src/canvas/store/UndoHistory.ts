import { computed, type ReadonlySignal, signal } from '@preact/signals';
import type { CanvasFile } from '../../bridge/records/boards';

/** What a step did beside changing the board, such as making a file. */
export interface UndoEffects {
  undo(): void;
  redo(): void;
}

export interface UndoEntry {
  readonly before: CanvasFile;
  readonly after: CanvasFile;
  readonly label: string;
  /** Steps in a row with the same key are one, until `endCoalesce`. */
  readonly coalesce?: string | null;
  readonly effects?: UndoEffects | null;
}

const canvasUndoLimit = 200;

/** The steps of a board that can be undone and redone. It changes no board itself. */
export class UndoHistory {
  readonly #stacks: Readonly<Record<keyof UndoEffects, UndoEntry[]>> = { undo: [], redo: [] };
  readonly #revision = signal(0);
  #coalesceOpen = false;

  /** Goes up with every step done, undone or redone. */
  readonly revision: ReadonlySignal<number> = this.#revision;
  readonly canUndo = computed(() => this.newest('undo') !== undefined);
  readonly canRedo = computed(() => this.newest('redo') !== undefined);

  /** The step that is next to be undone or redone. Tracked. */
  newest(direction: keyof UndoEffects): UndoEntry | undefined {
    return this.revision.value > 0 ? this.#stacks[direction].at(-1) : undefined;
  }

  record(entry: UndoEntry): void {
    const { undo, redo } = this.#stacks;
    const open = this.#coalesceOpen ? undo.at(-1) : undefined;
    if (open && open.coalesce === entry.coalesce) undo[undo.length - 1] = { ...open, after: entry.after };
    else if (undo.push(entry) > canvasUndoLimit) undo.shift();
    this.#coalesceOpen = (entry.coalesce ?? null) !== null;
    redo.length = 0;
    this.#revision.value++;
  }

  /** The next step is one of its own. */
  endCoalesce(): void {
    this.#coalesceOpen = false;
  }

  /** Takes a step back or on again, and hands it to the caller to act on. */
  travel(direction: keyof UndoEffects): UndoEntry | undefined {
    const entry = this.#stacks[direction].pop();
    if (!entry) return undefined;
    this.endCoalesce();
    this.#stacks[direction === 'undo' ? 'redo' : 'undo'].push(entry);
    this.#revision.value++;
    return entry;
  }
}
