import { batch, computed, type ReadonlySignal, signal } from '@preact/signals';
import { errorText, isConflict } from '../../bridge/hostErrors';
import { isAtOrUnder } from '../../bridge/paths';
import type { CanvasFile } from '../../bridge/records/boards';
import type { WatchEvent } from '../../bridge/records/vault';
import { noteWritten, onVaultChanges } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { reportVaultError } from '../../bridge/vaultTree';
import { type ConflictCopy, keepInCopy } from '../../editor/autosave/conflictCopy';
import { type FileVersion, readVersion, refreshHash, replaceVersion } from '../../editor/autosave/fileVersion';
import { leaveText } from '../../editor/autosave/leftTexts';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { toast } from '../../shared/toast/toast';
import { beforePathMove } from '../../state/files/pathMoves';
import { setLeafDirty } from '../../state/leaves';
import { formatCanvasText, parseCanvasText } from '../document/canvasText';
import { canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from '../document/readCanvas';
import { onFlushBoards } from './flushBoards';
import { type ExternalReview, reconcileBoard, reviewAfter } from './reconcileBoard';

export type { ExternalReview };

export interface CanvasSelection {
  readonly nodes: ReadonlySet<string>;
  readonly edges: ReadonlySet<string>;
  readonly strokes: ReadonlySet<string>;
}

export type CanvasStatus =
  { readonly kind: 'loading' | 'ready' | 'missing' } | { readonly kind: 'invalid'; readonly message: string };

/** What a step did beside changing the board, such as making a file. */
export interface UndoEffects {
  undo(): void;
  redo(): void;
}

export interface UndoEntry {
  readonly before: CanvasFile;
  readonly after: CanvasFile;
  readonly label: string;
  readonly coalesce: string | null;
  readonly effects: UndoEffects | null;
}

export interface ApplyOptions {
  /** Changes in a row with the same key are one step, until `endCoalesce`. Such a step has no effects. */
  readonly coalesce?: string;
  readonly effects?: UndoEffects;
}

export const emptyCanvasSelection: CanvasSelection = { nodes: new Set(), edges: new Set(), strokes: new Set() };
export const emptyCanvasDoc: CanvasFile = { nodes: [], edges: [] };

export const canvasAutosaveMs = 400;
export const canvasUndoLimit = 200;

const triedLimit = 8;
const noVersion: FileVersion = { text: '', hash: '', savedAt: 0 };

/**
 * The one live copy of an open board, with its selection and history; get it from `acquireCanvasStore`. What holds all
 * the time: only the version that the document has grown from is written over, and a store that isn't ready isn't dirty.
 */
export class CanvasStore {
  readonly #doc = signal(emptyCanvasDoc);
  readonly #selection = signal(emptyCanvasSelection);
  readonly #dirty = signal(false);
  readonly #readOnly = signal(false);
  readonly #status = signal<CanvasStatus>({ kind: 'loading' });
  readonly #review = signal<ExternalReview | null>(null);
  readonly #historyRev = signal(0);
  readonly #undoStack: UndoEntry[] = [];
  readonly #redoStack: UndoEntry[] = [];
  readonly #leafIds = new Set<string>();
  readonly #stopListening: readonly (() => void)[];
  #coalesceOpen = false;
  /** What was last read or written. */
  #base = noVersion;
  /** The document that `#base` holds, whatever the layout of its text. */
  #savedDoc: CanvasFile | null = null;
  /** What the latest failed saves were to write. A host may fail after it has written. */
  #tried: readonly string[] = [];
  /** Where the document is while it can't be saved. */
  #copy: ConflictCopy | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  readonly doc: ReadonlySignal<CanvasFile> = this.#doc;
  readonly selection: ReadonlySignal<CanvasSelection> = this.#selection;
  readonly dirty: ReadonlySignal<boolean> = this.#dirty;
  /** Set while the file's text is no board. */
  readonly readOnly: ReadonlySignal<boolean> = this.#readOnly;
  readonly status: ReadonlySignal<CanvasStatus> = this.#status;
  readonly externalReview: ReadonlySignal<ExternalReview | null> = this.#review;
  /** Goes up with every step done, undone or redone. */
  readonly historyRev: ReadonlySignal<number> = this.#historyRev;
  readonly canUndo = computed(() => this.#newest(this.#undoStack) !== undefined);
  readonly canRedo = computed(() => this.#newest(this.#redoStack) !== undefined);

  constructor(readonly path: string) {
    this.#load();
    this.#stopListening = [
      onVaultChanges((events) => this.#onEvents(events)),
      onPageLeaving(() => this.#saveForGood()),
      onFlushBoards(() => this.#saveForGood()),
      beforePathMove((place) => this.#saveBeforeMove(place)),
    ];
  }

  /** The one way to change the board. False when it can't be edited, or `change` answers the same document. */
  apply(label: string, change: (doc: CanvasFile) => CanvasFile, options: ApplyOptions = {}): boolean {
    if (!this.#isReady) return false;
    const before = this.doc.peek();
    const after = change(before);
    if (after === before) return false;
    const coalesce = options.coalesce ?? null;
    const effects = coalesce === null ? (options.effects ?? null) : null;
    batch(() => {
      this.#record({ before, after, label, coalesce, effects });
      this.#doc.value = after;
      this.#review.value = null;
      this.#markDirty();
    });
    return true;
  }

  /** Ends a drag or an edit: the next change is a step of its own. */
  endCoalesce(): void {
    this.#coalesceOpen = false;
  }

  /** The label of the step that was undone, or null. */
  undo(): string | null {
    return this.#travel(this.#undoStack, this.#redoStack, 'undo');
  }

  redo(): string | null {
    return this.#travel(this.#redoStack, this.#undoStack, 'redo');
  }

  /** Of the step that `undo` would take back. Tracked. */
  undoLabel(): string | null {
    return this.#newest(this.#undoStack)?.label ?? null;
  }

  select(selection: CanvasSelection): void {
    this.#selection.value = selection;
  }

  clearSelection(): void {
    if (selectionSize(this.selection.peek()) > 0) this.#selection.value = emptyCanvasSelection;
  }

  /** Drops from the selection what the document lacks. */
  pruneSelection(doc: CanvasFile): void {
    const selection = this.selection.peek();
    if (selectionSize(selection) === 0) return;
    const within = (ids: ReadonlySet<string>, index: ReadonlyMap<string, unknown>) =>
      new Set([...ids].filter((id) => index.has(id)));
    const pruned = {
      nodes: within(selection.nodes, canvasNodeIndex(doc)),
      edges: within(selection.edges, canvasEdgeIndex(doc)),
      strokes: within(selection.strokes, canvasStrokeIndex(doc)),
    };
    if (selectionSize(pruned) < selectionSize(selection)) this.#selection.value = pruned;
  }

  /** The change from outside has been seen. */
  dismissReview(): void {
    this.#review.value = null;
  }

  /** The leaf is marked while the board has unsaved changes. */
  attachLeaf(leafId: string): void {
    this.#leafIds.add(leafId);
    setLeafDirty(leafId, this.dirty.peek());
  }

  detachLeaf(leafId: string): void {
    this.#leafIds.delete(leafId);
  }

  /** Saves now. When that fails, `vaultError` says why and the store stays dirty. */
  flush(): void {
    clearTimeout(this.#timer);
    if (!this.dirty.peek()) return;
    let text: string;
    try {
      text = this.doc.peek() === this.#savedDoc ? this.#base.text : formatCanvasText(this.doc.peek());
    } catch (error) {
      reportVaultError(`${this.path}: ${errorText(error)}`);
      return;
    }
    if (text === this.#base.text && this.#tried.length === 0) this.#markClean();
    else this.#write(text, true);
  }

  /** Saves, into a copy if need be, and stops following the file. */
  dispose(): void {
    try {
      this.flush();
      this.#rescue();
    } finally {
      clearTimeout(this.#timer);
      for (const stop of this.#stopListening) stop();
    }
  }

  get #isReady(): boolean {
    return this.status.peek().kind === 'ready';
  }

  #newest(stack: readonly UndoEntry[]): UndoEntry | undefined {
    return this.historyRev.value > 0 ? stack.at(-1) : undefined;
  }

  #record(entry: UndoEntry): void {
    const stack = this.#undoStack;
    const open = this.#coalesceOpen ? stack.at(-1) : undefined;
    if (open && open.coalesce === entry.coalesce) stack[stack.length - 1] = { ...open, after: entry.after };
    else if (stack.push(entry) > canvasUndoLimit) stack.shift();
    this.#coalesceOpen = entry.coalesce !== null;
    this.#redoStack.length = 0;
    this.#historyRev.value = this.historyRev.peek() + 1;
  }

  #travel(from: UndoEntry[], to: UndoEntry[], direction: keyof UndoEffects): string | null {
    const entry = this.#isReady ? from.pop() : undefined;
    if (!entry) return null;
    this.endCoalesce();
    to.push(entry);
    try {
      entry.effects?.[direction]();
    } finally {
      this.#swapTo(direction === 'undo' ? entry.before : entry.after);
    }
    return entry.label;
  }

  #swapTo(doc: CanvasFile): void {
    batch(() => {
      this.#doc.value = doc;
      this.#review.value = null;
      this.#historyRev.value = this.historyRev.peek() + 1;
      this.pruneSelection(doc);
      this.#markDirty();
    });
  }

  #markDirty(): void {
    this.#setDirty(true);
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.flush(), canvasAutosaveMs);
  }

  #markClean(): void {
    clearTimeout(this.#timer);
    this.#copy = null;
    this.#tried = [];
    this.#setDirty(false);
  }

  #setDirty(dirty: boolean): void {
    if (this.dirty.peek() === dirty) return;
    this.#dirty.value = dirty;
    for (const leafId of this.#leafIds) setLeafDirty(leafId, dirty);
  }

  #load(): void {
    const disk = this.#readDisk();
    if (disk) this.#adoptText(disk);
  }

  /** Null when the file can't be read; the board is missing then. */
  #readDisk(): FileVersion | null {
    try {
      return readVersion(this.path);
    } catch {
      this.#onDeleted();
      return null;
    }
  }

  /** Null when the text is no board; the store is invalid then. */
  #parse(text: string): CanvasFile | null {
    try {
      return parseCanvasText(text);
    } catch (error) {
      batch(() => {
        this.#status.value = { kind: 'invalid', message: errorText(error) };
        this.#readOnly.value = true;
        this.#markClean();
      });
      return null;
    }
  }

  /** Takes the file in when there was none to show. What the board held before stays one undo away. */
  #adoptText(disk: FileVersion): void {
    const before = this.doc.peek();
    const after = this.#parse(disk.text);
    if (!after) return;
    const isStep = before !== emptyCanvasDoc && JSON.stringify(before) !== JSON.stringify(after);
    batch(() => {
      if (isStep) this.#record({ before, after, label: 'External edit', coalesce: null, effects: null });
      this.#review.value = null;
      this.#show(after);
      this.#settle(disk);
    });
  }

  /** Takes a change from outside in as one step. A merged text is left to be written. */
  #adoptExternal(disk: FileVersion, label: string, merged?: string): void {
    const before = this.doc.peek();
    const after = this.#parse(merged ?? disk.text);
    if (!after) return;
    batch(() => {
      this.#record({ before, after, label, coalesce: null, effects: null });
      this.#review.value = reviewAfter(this.#review.peek(), before, after);
      this.#show(after);
      if (merged === undefined) this.#settle(disk);
      else [this.#base, this.#savedDoc] = [disk, null];
    });
  }

  #show(doc: CanvasFile): void {
    this.#doc.value = doc;
    this.#readOnly.value = false;
    if (!this.#isReady) this.#status.value = { kind: 'ready' };
    this.pruneSelection(doc);
  }

  /** Document and file agree. */
  #settle(version: FileVersion): void {
    this.#base = version;
    this.#savedDoc = this.doc.peek();
    this.#markClean();
  }

  #write(text: string, mayReconcile: boolean): void {
    let hash: string;
    try {
      hash = replaceVersion(this.path, text, this.#base);
    } catch (error) {
      if (!isConflict(error)) this.#tried = [...this.#tried.slice(1 - triedLimit), text];
      if (mayReconcile && isConflict(error)) this.#reconcileWithDisk(text);
      else reportVaultError(`${this.path}: ${errorText(error)}`);
      return;
    }
    this.#settle({ text, hash, savedAt: Date.now() });
    noteWritten();
  }

  #reconcileWithDisk(mine: string): void {
    refreshHash(this.path);
    const disk = this.#readDisk();
    if (!disk) return;
    if (disk.text === mine) {
      this.#settle(disk);
      return;
    }
    const result = reconcileBoard(this.path, this.#base, mine, disk, this.#tried);
    switch (result.kind) {
      case 'failed':
        reportVaultError(`${this.path}: cannot reconcile external change: ${result.reason}`);
        break;
      case 'unchanged':
        [this.#base, this.#savedDoc] = [disk, null];
        this.#write(mine, false);
        break;
      case 'swap':
        this.#adoptExternal(disk, 'External edit');
        break;
      case 'merged':
        this.#adoptExternal(disk, 'Merge external edit', result.merged);
        this.#write(result.merged, false);
        break;
      case 'conflict':
        this.#giveWayTo(disk, mine);
    }
  }

  /** The file's version takes the board, but only once the user's is safe. */
  #giveWayTo(disk: FileVersion, mine: string): void {
    let copy: string;
    try {
      copy = vaultStore().conflictSidecar(this.path, mine, this.#base.hash, 'editor');
    } catch (error) {
      reportVaultError(`${this.path}: conflicting edit could not be preserved: ${errorText(error)}`);
      return;
    }
    this.#adoptExternal(disk, 'External edit');
    toast(`Canvas changed elsewhere; your version is in ${copy}`);
  }

  #onEvents(events: readonly WatchEvent[]): void {
    const last = events.findLast(({ path }) => path === this.path);
    if (!last) return;
    if (last.kind === 'delete') {
      this.#onDeleted();
      return;
    }
    // A save meets the newer version and reconciles. One that had nothing to write has not looked.
    this.flush();
    const disk = this.dirty.peek() ? null : this.#readDisk();
    if (!disk) return;
    if (!this.#isReady) this.#adoptText(disk);
    else if (disk.text !== this.#base.text) this.#adoptExternal(disk, 'External edit');
  }

  #onDeleted(): void {
    this.#rescue();
    [this.#base, this.#savedDoc] = [noVersion, null];
    batch(() => {
      this.#status.value = { kind: 'missing' };
      this.#review.value = null;
      this.#markClean();
    });
  }

  /** For a page that may not come back. */
  #saveForGood(): void {
    this.flush();
    if (this.dirty.peek()) this.#keepInCopy(this.#unsavedText());
  }

  #saveBeforeMove(place: string): void {
    if (!isAtOrUnder(this.path, place)) return;
    this.flush();
    if (this.dirty.peek()) throw new Error(`${this.path} has changes that could not be saved, so it stays where it is`);
  }

  /** For changes that this store will never save: they go into a copy, now or as soon as the disk takes one. */
  #rescue(): void {
    if (!this.dirty.peek() || (this.doc.peek() === this.#savedDoc && this.#tried.length === 0)) return;
    const text = this.#unsavedText();
    if (!this.#keepInCopy(text)) leaveText(this.path, { text, base: this.#base });
  }

  #keepInCopy(text: string): boolean {
    try {
      this.#copy = keepInCopy(this.path, text, this.#base.hash, this.#copy);
      reportVaultError(`${this.path} could not be saved; your version is in ${this.#copy.path}`);
      return true;
    } catch (error) {
      reportVaultError(`${this.path}: conflicting edit could not be preserved: ${errorText(error)}`);
      return false;
    }
  }

  /** Never fails: any layout is better than no copy. */
  #unsavedText(): string {
    try {
      return formatCanvasText(this.doc.peek());
    } catch {
      return JSON.stringify(this.doc.peek());
    }
  }
}

/** Cards, edges and strokes together. */
export function selectionSize({ nodes, edges, strokes }: CanvasSelection): number {
  return nodes.size + edges.size + strokes.size;
}
