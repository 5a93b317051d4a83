import { batch, type ReadonlySignal, signal } from '@preact/signals';
import { errorText, isConflict } from '../../bridge/hostErrors';
import type { CanvasFile } from '../../bridge/records/boards';
import type { WatchEvent } from '../../bridge/records/vault';
import { noteWritten, onVaultChanges } from '../../bridge/vaultChanges';
import { reportVaultError } from '../../bridge/vaultTree';
import { type FileVersion, readVersion, refreshHash, replaceVersion } from '../../editor/autosave/fileVersion';
import { parkUnsavedText } from '../../editor/autosave/unsavedTexts';
import { sameJson } from '../../shared/mergeChanges';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { isAtOrUnder, movedPath } from '../../shared/pathParts';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { beforePathMove, onPathMoved } from '../../state/files/pathMoves';
import { isGone, RenameDetector } from '../../state/files/RenameDetector';
import { setLeafDirty } from '../../state/leaves';
import { formatCanvasText, parseCanvasText } from '../document/canvasText';
import { canvasEdgeIndex, canvasNodeIndex, canvasStrokeIndex } from '../document/readCanvas';
import { BoardCopies } from './BoardCopies';
import { boardPrefetcher } from './boardPrefetcher';
import { onFlushBoards } from './flushBoards';
import { cardText, type ExternalReview, reconcileBoard, reviewAfter, withTriedSaves } from './reconcileBoard';
import { type UndoEffects, UndoHistory } from './UndoHistory';

export type { ExternalReview };

export interface CanvasSelection {
  readonly nodes: ReadonlySet<string>;
  readonly edges: ReadonlySet<string>;
  readonly strokes: ReadonlySet<string>;
}

export type CanvasStatus =
  | { readonly kind: 'loading' | 'ready' }
  /** The copy has what was written last and couldn't be saved. */
  | { readonly kind: 'missing'; readonly copy: string | null }
  | { readonly kind: 'invalid'; readonly message: string };

export interface BoardTrouble {
  readonly reason: string;
  /** Where the board is meanwhile, if anywhere. */
  readonly copy: string | null;
}

export interface ApplyOptions {
  /** Changes in a row with the same key are one step, until `endCoalesce`. Such a step has no effects. */
  readonly coalesce?: string;
  readonly effects?: UndoEffects;
}

export const emptyCanvasSelection: CanvasSelection = { nodes: new Set(), edges: new Set(), strokes: new Set() };
const emptyCanvasDoc: CanvasFile = { nodes: [], edges: [] };

const canvasAutosaveMs = 400;
/** Until a save that failed is tried again. */
const canvasRetryMs = 4000;

const triedLimit = 8;
const earlierLimit = 3;
/** How often a save looks at the file again when others are quicker. */
const saveAttempts = 3;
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
  readonly #trouble = signal<BoardTrouble | null>(null);
  readonly #review = signal<ExternalReview | null>(null);
  readonly #history = new UndoHistory();
  readonly #openItems = new Map<string, Set<string>>();
  readonly #leafIds = new Set<string>();
  readonly #copies = new BoardCopies(() => this.path);
  readonly #renameDetector = new RenameDetector(() => this.#look());
  readonly #stopListening: readonly (() => void)[];
  /** What was last read or written. */
  #base = noVersion;
  /** The document that `#base` holds, whatever the layout of its text. */
  #savedDoc = emptyCanvasDoc;
  /** What the file held before that, newest first. */
  #earlier: readonly string[] = [];
  /** What the latest failed saves were to write. A host may fail after it has written. */
  #tried: readonly CanvasFile[] = [];
  /** Whether the host has still to tell of the latest save. */
  #awaitsEcho = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** Whether the board is saved for the last time, so that nothing can be waited for. */
  #isLeaving = false;

  readonly doc: ReadonlySignal<CanvasFile> = this.#doc;
  readonly selection: ReadonlySignal<CanvasSelection> = this.#selection;
  readonly dirty: ReadonlySignal<boolean> = this.#dirty;
  /** Set while the file's text is no board. */
  readonly readOnly: ReadonlySignal<boolean> = this.#readOnly;
  readonly status: ReadonlySignal<CanvasStatus> = this.#status;
  /** Why the board isn't saved; null again once it is. */
  readonly trouble: ReadonlySignal<BoardTrouble | null> = this.#trouble;
  readonly externalReview: ReadonlySignal<ExternalReview | null> = this.#review;
  readonly canUndo = this.#history.canUndo;
  readonly canRedo = this.#history.canRedo;

  /** `path` follows the file, whoever moves it. */
  constructor(public path: string) {
    this.#load();
    this.#stopListening = [
      onVaultChanges((events) => this.#onEvents(events)),
      onPageLeaving(() => this.#saveForGood()),
      onFlushBoards(() => this.#saveForGood()),
      beforePathMove((place) => this.#saveBeforeMove(place)),
      onPathMoved((from, to) => {
        this.path = movedPath(this.path, from, to);
      }),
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
      this.#history.record({ before, after, label, coalesce, effects });
      this.#doc.value = after;
      this.#review.value = null;
      this.#markDirty();
    });
    return true;
  }

  /** Ends a drag or an edit: the next change is a step of its own. */
  endCoalesce(): void {
    this.#history.endCoalesce();
  }

  /** Adds to the step that was just made. Nothing happens when others have changed the board since. */
  amend(change: (doc: CanvasFile) => CanvasFile): void {
    const before = this.doc.peek();
    const after = change(before);
    if (after === before || !this.#history.amend(before, after)) return;
    this.#doc.value = after;
    this.#markDirty();
  }

  /** Leaves no trace of the step that is still open, if the board was this one before it. */
  takeBack(before: CanvasFile): void {
    if (this.#history.dropOpen(before)) this.#swapTo(before);
  }

  /** The label of the step that was undone, or null. */
  undo(): string | null {
    return this.#travel('undo');
  }

  redo(): string | null {
    return this.#travel('redo');
  }

  /** Of the step that `undo` would take back. Tracked. */
  undoLabel(): string | null {
    return this.#history.newest('undo')?.label ?? null;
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

  /**
   * Somebody writes in a card, group or edge: until the returned function is called, it stays with what they wrote,
   * whatever others do to the file.
   */
  keepOpen(id: string): () => void {
    const typedOver = new Set<string>();
    this.#openItems.set(id, typedOver);
    return () => {
      if (this.#openItems.get(id) === typedOver) this.#openItems.delete(id);
    };
  }

  /** The leaf is marked while the board has unsaved changes. */
  attachLeaf(leafId: string): void {
    this.#leafIds.add(leafId);
    setLeafDirty(leafId, this.dirty.peek());
  }

  detachLeaf(leafId: string): void {
    this.#leafIds.delete(leafId);
  }

  /** Saves now. When that fails, `vaultError` says why, and the store stays dirty and tries again by itself. */
  flush(): void {
    clearTimeout(this.#timer);
    for (let attempt = 0; attempt < saveAttempts && this.#save(); attempt++);
    if (this.dirty.peek()) this.#timer = setTimeout(() => this.flush(), canvasRetryMs);
  }

  /** Saves, into a copy if need be, and stops following the file. */
  dispose(): void {
    try {
      this.#saveLast();
      this.#rescue();
    } finally {
      clearTimeout(this.#timer);
      this.#renameDetector.end();
      for (const stop of this.#stopListening) stop();
    }
  }

  get #isReady(): boolean {
    return this.status.peek().kind === 'ready';
  }

  #travel(direction: keyof UndoEffects): string | null {
    const entry = this.#isReady ? this.#history.travel(direction, this.doc.peek()) : undefined;
    if (!entry) return null;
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
    this.#copies.forgetMine();
    this.#tried = [];
    this.#trouble.value = null;
    this.#setDirty(false);
  }

  #setDirty(dirty: boolean): void {
    if (this.dirty.peek() === dirty) return;
    this.#dirty.value = dirty;
    for (const leafId of this.#leafIds) setLeafDirty(leafId, dirty);
  }

  #load(): void {
    const disk = this.#readDisk(boardPrefetcher.fetch);
    if (disk) this.#adoptText(disk);
  }

  /** Null when the file can't be read; the board is missing then. */
  #readDisk(read = readVersion): FileVersion | null {
    try {
      const disk = read(this.path);
      this.#renameDetector.end();
      return disk;
    } catch {
      return this.#onUnreadable();
    }
  }

  /** The board may be somewhere else, now or in a moment. */
  #onUnreadable(): FileVersion | null {
    const texts = [this.#base.text, ...this.#earlier];
    const wasThere = this.#base !== noVersion;
    const outcome = wasThere ? this.#renameDetector.look({ path: this.path, texts }, this.#isLeaving) : 'deleted';
    if (outcome === 'moved') return this.#goOn();
    if (outcome === 'deleted') {
      this.#onDeleted();
      // It may only be the host that has no answer now.
      if (!isGone(this.path)) this.#timer = setTimeout(() => this.#look(), canvasRetryMs);
    }
    return null;
  }

  /** The new name may have been made before the last save: what that version lacks is new, and was not deleted. */
  #goOn(): FileVersion | null {
    const disk = this.#readDisk();
    if (!disk || !this.#earlier.includes(disk.text)) return disk;
    this.#growFrom(disk, parseCanvasText(disk.text));
    this.#markDirty();
    return disk;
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
    batch(() => {
      if (before !== emptyCanvasDoc && !sameJson(before, after)) {
        this.#history.record({ before, after, label: 'External edit' });
      }
      this.#review.value = null;
      this.#show(after);
      this.#settle(disk);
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
    this.#growFrom(version, this.doc.peek());
    this.#markClean();
  }

  /** What is written next takes the place of this version. */
  #growFrom(version: FileVersion, doc: CanvasFile): void {
    if (this.#base !== noVersion && this.#base.text !== version.text) {
      this.#earlier = [this.#base.text, ...this.#earlier].slice(0, earlierLimit);
    }
    [this.#base, this.#savedDoc, this.#tried] = [version, doc, []];
  }

  /** True when the file was newer: the board has joined it then, and is still to be saved. */
  #save(): boolean {
    if (!this.dirty.peek()) return false;
    const doc = this.doc.peek();
    try {
      const text = doc === this.#savedDoc ? this.#base.text : formatCanvasText(doc, this.#base.text);
      if (text !== this.#base.text || this.#tried.length > 0) this.#write(text);
      else this.#markClean();
    } catch (error) {
      if (isConflict(error)) return this.#meetNewerFile();
      this.#fail(errorText(error));
    }
    return false;
  }

  #write(text: string): void {
    const doc = this.doc.peek();
    try {
      const hash = replaceVersion(this.path, text, this.#base);
      for (const [id, typedOver] of this.#openItems) typedOver.add(cardText(this.#savedDoc, id));
      this.#settle({ text, hash, savedAt: Date.now() });
      this.#awaitsEcho = true;
    } catch (error) {
      if (!isConflict(error) && this.#tried.at(-1) !== doc) this.#tried = [...this.#tried.slice(1 - triedLimit), doc];
      throw error;
    }
    noteWritten();
  }

  #meetNewerFile(): boolean {
    refreshHash(this.path);
    const disk = this.#readDisk();
    return disk !== null && this.#join(disk);
  }

  /** Puts the board and another version of its file together. True when the board has more than the file then. */
  #join(disk: FileVersion): boolean {
    const mine = this.doc.peek();
    const theirs = withFallback(() => parseCanvasText(disk.text), null);
    if (!theirs) {
      if (!this.dirty.peek() || this.#keepLoser('mine', disk, mine)) this.#parse(disk.text);
      return false;
    }
    const base = withTriedSaves(this.#savedDoc, this.#tried, theirs);
    const joined = reconcileBoard(base, mine, theirs, this.#openItems);
    if (joined.loser && !this.#keepLoser(joined.loser, disk, theirs)) return false;
    const isWhole = sameJson(joined.doc, theirs);
    batch(() => {
      if (!sameJson(joined.doc, mine)) {
        this.#adopt(joined.doc, isWhole ? 'External edit' : 'Merge external edit', joined.loser === 'mine');
      }
      if (isWhole) this.#settle(disk);
      else {
        this.#growFrom(disk, theirs);
        this.#markDirty();
      }
    });
    return !isWhole;
  }

  /** Takes a change from outside in as one step. Where that replaces the user's own words, the next undo brings these back. */
  #adopt(doc: CanvasFile, label: string, replacesOwn: boolean): void {
    const before = this.doc.peek();
    for (const [id, typedOver] of this.#openItems) if (cardText(before, id) !== cardText(doc, id)) typedOver.clear();
    const step = { before, after: doc, label };
    if (replacesOwn) this.#history.record(step);
    else this.#history.recordOutside(step);
    this.#review.value = reviewAfter(this.#review.peek(), before, doc);
    this.#show(doc);
  }

  /** Puts the version that gives way into a copy. False when that fails: then nothing may give way. */
  #keepLoser(loser: 'mine' | 'theirs', disk: FileVersion, theirs: CanvasFile): boolean {
    try {
      const isMine = loser === 'mine';
      const copy = isMine ? this.#copyMine() : this.#copies.keepTheirs(theirs, disk);
      // The board goes on without what this copy has, so no later one may take its place.
      if (isMine) this.#copies.forgetMine();
      if (copy !== null) toast(`Canvas changed elsewhere; ${isMine ? 'your' : 'the other'} version is in ${copy}`);
      return true;
    } catch (error) {
      this.#fail(`conflicting edit could not be preserved: ${errorText(error)}`);
      return false;
    }
  }

  #onEvents(events: readonly WatchEvent[]): void {
    const last = events.findLast(({ path }) => path === this.path);
    if (!last && !this.#renameDetector.isRunning) return;
    const isEcho = this.#awaitsEcho && last !== undefined && last.kind !== 'delete';
    if (last) this.#awaitsEcho = false;
    // Somebody who writes on would have each save bring about the next. If it was no echo, the next save tells.
    if (!isEcho || !this.dirty.peek()) this.#look();
  }

  #look(): void {
    // A save meets the newer version and reconciles. One that had nothing to write has not looked.
    this.flush();
    const disk = this.dirty.peek() ? null : this.#readDisk();
    if (!disk) return;
    if (!this.#isReady) this.#adoptText(disk);
    else if (disk.text !== this.#base.text && this.#join(disk)) this.flush();
  }

  #onDeleted(): void {
    this.#rescue();
    const before = this.#status.peek();
    // The copy is news of its own, which leads here again.
    const copy = before.kind === 'missing' ? before.copy : this.#copies.pathOf(this.doc.peek());
    this.#growFrom(noVersion, emptyCanvasDoc);
    batch(() => {
      this.#status.value = { kind: 'missing', copy };
      this.#review.value = null;
      this.#markClean();
    });
  }

  /** For a page that may not come back. */
  #saveForGood(): void {
    this.#saveLast();
    if (this.dirty.peek()) this.#keepInCopy();
  }

  #saveLast(): void {
    this.#isLeaving = true;
    try {
      this.flush();
    } finally {
      this.#isLeaving = false;
    }
  }

  #saveBeforeMove(place: string): void {
    if (!isAtOrUnder(this.path, place)) return;
    this.#saveLast();
    if (this.dirty.peek()) throw new Error(`${this.path} has changes that could not be saved, so it stays where it is`);
  }

  /** For changes that this store will never save: they go into a copy, now or as soon as the disk takes one. */
  #rescue(): void {
    if (!this.dirty.peek() || (this.doc.peek() === this.#savedDoc && this.#tried.length === 0)) return;
    if (!this.#keepInCopy()) parkUnsavedText(this.path, { text: this.#unsavedText(), base: this.#base });
  }

  #copyMine(): string {
    return this.#copies.keepMine(this.doc.peek(), this.#unsavedText(), this.#base);
  }

  #keepInCopy(): boolean {
    try {
      const copy = this.#copyMine();
      this.#trouble.value = { reason: 'the file could not be written', ...this.trouble.peek(), copy };
      reportVaultError(`${this.path} could not be saved; your version is in ${copy}`);
      return true;
    } catch (error) {
      this.#fail(`conflicting edit could not be preserved: ${errorText(error)}`);
      return false;
    }
  }

  #fail(reason: string): void {
    this.#trouble.value = { reason, copy: this.#copies.pathOf(this.doc.peek()) };
    reportVaultError(`${this.path}: ${reason}`);
  }

  /** Never fails: any layout is better than no copy. */
  #unsavedText(): string {
    const doc = this.doc.peek();
    return withFallback(() => formatCanvasText(doc, this.#base.text), null) ?? JSON.stringify(doc);
  }
}

/** Cards, edges and strokes together. */
export function selectionSize({ nodes, edges, strokes }: CanvasSelection): number {
  return nodes.size + edges.size + strokes.size;
}
