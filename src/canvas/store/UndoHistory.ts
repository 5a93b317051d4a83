import { computed, type ReadonlySignal, signal } from '@preact/signals';
import type { CanvasFile } from '../../bridge/records/boards';
import { mergeBoards } from './mergeBoards';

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
  /** Others did it. */
  readonly isOutside?: boolean;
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

  /** What others did is undone after all that the user did, whenever it came: nobody takes back by accident what they don't know of. */
  recordOutside(entry: UndoEntry): void {
    const { undo } = this.#stacks;
    const ownFrom = undo.findIndex(({ isOutside }) => !isOutside);
    undo.splice(ownFrom < 0 ? undo.length : ownFrom, 0, { ...entry, isOutside: true });
    if (undo.length > canvasUndoLimit) undo.shift();
    this.endCoalesce();
    this.#revision.value++;
  }

  /** Has the newest step lead on to another board. False when it didn't make the present one. */
  amend(now: CanvasFile, after: CanvasFile): boolean {
    const { undo } = this.#stacks;
    const newest = undo.at(-1);
    if (newest?.after !== now) return false;
    undo[undo.length - 1] = { ...newest, after };
    return true;
  }

  /** Forgets the step that the next change would join, if it began with this board. */
  dropOpen(before: CanvasFile): boolean {
    const { undo } = this.#stacks;
    if (!this.#coalesceOpen || undo.at(-1)?.before !== before) return false;
    undo.pop();
    this.endCoalesce();
    this.#revision.value++;
    return true;
  }

  /** The next step is one of its own. */
  endCoalesce(): void {
    this.#coalesceOpen = false;
  }

  /** Takes a step back or on again, and hands it to the caller to act on. `now` is the board, which others may have changed since. */
  travel(direction: keyof UndoEffects, now: CanvasFile): UndoEntry | undefined {
    const entry = this.#stacks[direction].pop();
    if (!entry) return undefined;
    this.endCoalesce();
    const [from, to] = direction === 'undo' ? [entry.after, entry.before] : [entry.before, entry.after];
    const next = from === now ? to : mergeBoards(from, to, now, 'theirs').doc;
    const done = { ...entry, ...(direction === 'undo' ? { before: next, after: now } : { before: now, after: next }) };
    this.#stacks[direction === 'undo' ? 'redo' : 'undo'].push(done);
    this.#revision.value++;
    return done;
  }
}
