import { isolateHistory } from '@codemirror/commands';
import { Annotation, Transaction } from '@codemirror/state';
import type { EditorView, PluginValue, ViewUpdate } from '@codemirror/view';
import { errorText, isConflict } from '../../bridge/hostErrors';
import type { WatchEvent } from '../../bridge/records/vault';
import { notifyNoteWritten, onVaultChanges } from '../../bridge/vaultChanges';
import { reportVaultError } from '../../bridge/vaultTree';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { isAtOrUnder, movedPath } from '../../shared/pathParts';
import { diffLines } from '../../shared/text/lineDiff';
import { shiftToWordBoundaries } from '../../shared/text/wordBoundaries';
import { beforePathMove, onPathMoved } from '../../state/files/pathMoves';
import { isGone, RenameDetector } from '../../state/files/RenameDetector';
import { putLineBelow, textForFile } from '../text/lineBelow';
import { type AbsentRoom, absentRoomOf, type CoeditHooks, collabBindingOf } from './coeditHooks';
import { type ConflictCopy, keepInCopy, removeCopy } from './conflictCopy';
import { type FileVersion, isOnDisk, readVersion, refreshHash, replaceVersion } from './fileVersion';
import { addSession, removeSession, siblingsOf } from './openSessions';
import type { OpenedText } from './openText';
import { pastVersions } from './pastVersions';
import { reconcileWith, reconcileWithDisk } from './reconcileWithDisk';
import { forgetUnsavedText, parkUnsavedText, retryMs } from './unsavedTexts';

/** How a save went. */
export type SaveResult =
  /**
   * "clean": there was nothing to write. "swapped": the editor shows the disk's text now. "merged": it holds both, and
   * is saved next. "conflict": the file changed in the same places; saving by itself has stopped. "detached": the editor
   * belongs to no file.
   */
  | { readonly status: 'clean' | 'swapped' | 'merged' | 'conflict' | 'detached' }
  | { readonly status: 'saved'; readonly hash: string }
  | { readonly status: 'failed'; readonly message: string };

/** Why a text is not on the disk, and where it is meanwhile. */
export interface SavingTrouble {
  /** For people, mostly in the host's words. */
  readonly reason: string;
  /** The file that holds the text until then. Null: it is nowhere but on the page. */
  readonly copy: string | null;
}

export interface AutosaveOptions {
  /** Where the file is. Autosave reads this once, as the editor opens, and then follows the file by itself. */
  readonly path: string;
  /** What `openText` gave; its `text` is the editor's. */
  readonly opened: OpenedText;
  /** Nobody sees the editor: what was saved goes with its file, without a word. */
  readonly isHidden?: boolean;
  /** Whether the editor holds something that is not on the disk. Told when it changes. */
  readonly onDirty?: (dirty: boolean) => void;
  /** The editor's text has grown from this version of the file now: after a save, or a change from outside. */
  readonly onSaved?: (hash: string) => void;
  /** The file was changed to this text in places that the user has changed, too. Told once for each such text. */
  readonly onConflict?: (theirs: string) => void;
  /** The text can't be saved, until `onSaved` says otherwise. A conflict is told here, too. */
  readonly onTrouble?: (trouble: SavingTrouble) => void;
  /** The file has another path now, and the editor has followed. */
  readonly onMoved?: (path: string) => void;
  /** The first save has made the file. */
  readonly onCreated?: () => void;
}

/** What a save does that finds another version of the file. It waits where others write, too, and save the same text. */
type WhenRefused = 'wait' | 'retry' | 'fail';

/** A text is saved once nothing has been typed for so long. */
export const saveDelayMs = 400;
/** Steady typing puts a save off for no longer than this. */
const longestSaveDelayMs = 5000;
const longestWaitMs = 15_000;
const earlierLimit = 8;
const triedLimit = 8;

/** Marks changes that only follow the disk. */
const fromDisk = Annotation.define<true>();

/**
 * Saves one editor and keeps it in step with its file. What holds all the time: `base` is a version that was on the disk,
 * the editor's text has grown from it, and only this version is ever written over.
 */
export class AutosaveSession implements PluginValue {
  /** Follows the file, whoever moves it. */
  path: string;
  /** See `OpenedText`. */
  tried: readonly string[];
  readonly #view: EditorView;
  readonly #options: AutosaveOptions;
  readonly #stopListening: readonly (() => void)[];
  #base: FileVersion;
  /** The bases before this one, newest first. */
  #earlier: readonly string[] = [];
  #isDirty = false;
  #isFrozen = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** Runs from the first unsaved edit on, and is not put off by those that follow. */
  #deadline: ReturnType<typeof setTimeout> | undefined;
  readonly #renameDetector = new RenameDetector(() => reconcileWithDisk(this));
  /** Whether the text is saved for the last time, so that nothing can be waited for. */
  #isLeaving = false;
  /** Why saving by itself has stopped: for messages, and in words for people. What may pass is tried again. */
  #halted: { readonly reason: string; readonly told: string; readonly mayPass: boolean } | null = null;
  /** The version of the file that the pane was last told of as a conflict. */
  #reported: FileVersion | null = null;
  /** Where the user's text is while it can't be saved. */
  #copy: ConflictCopy | null = null;
  /** The text from the moment on when the editor is going away and can't be changed any more. */
  #lastText: string | null = null;
  /** See `waitsFor`. */
  #isAsking = false;
  /** Since when the file has not been at rest. */
  #waitingSince: number | null = null;
  /** What the file holds instead of `base`, and the two texts of which that was made. See `#joinInFile`. */
  #joined: { readonly text: string; readonly own: string; readonly theirs: string } | null = null;

  constructor(view: EditorView, options: AutosaveOptions) {
    this.path = options.path;
    this.#base = options.opened.base;
    this.tried = options.opened.tried ?? [];
    this.#earlier = options.opened.earlier ?? [];
    this.#view = view;
    this.#options = options;
    addSession(view, this);
    forgetUnsavedText(options.opened);
    this.#stopListening = [
      onVaultChanges((events) => this.onExternal(events)),
      onPageLeaving(() => this.saveForGood()),
      beforePathMove((place) => this.#saveBeforeMove(place)),
      onPathMoved((from, to) => this.#follow(movedPath(this.path, from, to))),
    ];
    // Not by the editor's own text, which takes long to put together for a long note.
    if (this.tried.length > 0 || options.opened.text !== this.saved) this.#expectSave();
  }

  /** What the editor holds. */
  get text(): string {
    // The others in a shared note have all lines already.
    return this.#lastText ?? (this.hooks ? this.#view.state.doc.toString() : textForFile(this.#view.state));
  }

  get base(): FileVersion {
    return this.#base;
  }

  set base(version: FileVersion) {
    if (version.text !== this.saved) this.#earlier = [this.saved, ...this.#earlier].slice(0, earlierLimit);
    this.#base = version;
    this.#joined = null;
    this.tried = [];
  }

  /** The text that was last known to be on the disk. */
  get saved(): string {
    return this.base.text;
  }

  /** What the editor has had on the disk up to now, newest first. */
  get versions(): readonly string[] {
    return [this.saved, ...this.#earlier];
  }

  /** What earlier editors of the file had there. */
  get pastVersions(): readonly string[] {
    return pastVersions.get(this.path) ?? [];
  }

  /** For another editor that goes on with the same text. */
  get opened(): OpenedText {
    return { text: this.text, base: this.base, tried: this.tried, earlier: this.#earlier };
  }

  /** Whether the text is safe, be it in the file or in a copy. */
  get isKept(): boolean {
    return this.isSaved || this.text === this.#copy?.text;
  }

  get isSaved(): boolean {
    return this.tried.length === 0 && this.text === (this.#joined?.own ?? this.saved);
  }

  /** Whether the editor is going away: its text can still be saved, but no longer shown. */
  get isClosing(): boolean {
    return this.#lastText !== null;
  }

  get isHalted(): boolean {
    return this.#halted !== null;
  }

  /** What binds the editor to a text that others write, too. */
  get hooks(): CoeditHooks | undefined {
    return collabBindingOf(this.#view);
  }

  get absentRoom(): AbsentRoom | undefined {
    return absentRoomOf(this.#view);
  }

  get isHidden(): boolean {
    return this.#options.isHidden ?? false;
  }

  get #isRoomExpected(): boolean {
    return this.absentRoom?.isExpected() ?? false;
  }

  update(update: ViewUpdate): void {
    const isForFile = ({ effects }: Transaction) => !effects.some((effect) => effect.is(putLineBelow));
    const isEdit = update.transactions.some(
      (change) => change.docChanged && !change.annotation(fromDisk) && isForFile(change),
    );
    if (isEdit) this.#expectSave();
  }

  destroy(): void {
    const isShared = this.hooks !== undefined || this.#isRoomExpected;
    const isTakenOver = this.absentRoom?.takeOver(this.opened) ?? false;
    this.#lastText = this.text;
    try {
      if (!isTakenOver) this.saveForGood();
    } finally {
      const { text, base, tried } = this;
      if (isShared) pastVersions.set(this.path, [...this.versions, ...this.pastVersions].slice(0, earlierLimit));
      if (!isTakenOver && !this.isKept) parkUnsavedText(this.path, { text, base, tried });
      this.#cancelTimer();
      this.#renameDetector.end();
      for (const stop of this.#stopListening) stop();
      removeSession(this.#view, this);
    }
  }

  /** Saves now, also when saving by itself has stopped. A text that can't be saved is kept in a copy. */
  flush(): SaveResult {
    return this.#save('retry');
  }

  /** Saves now. Where others write, too, it goes on later if the file is another one by now. */
  save(): SaveResult {
    return this.#save(this.hooks?.active() || this.#isRoomExpected ? 'wait' : 'retry');
  }

  #save(whenRefused: WhenRefused): SaveResult {
    this.#cancelTimer();
    if (this.isSaved) {
      this.#markClean();
      return { status: 'clean' };
    }
    const result = this.#write(this.text, whenRefused);
    if (result.status === 'conflict') this.#preserve('conflict');
    const isSought = this.#renameDetector.isRunning && this.#halted?.mayPass !== false;
    if (result.status === 'failed' && !isSought) this.#preserve(result.message);
    return result;
  }

  /** For a page or an editor that may not come back: what a save has joined with the disk's text is written, too. */
  saveForGood(): void {
    // A note that somebody deleted would come back after it was left, though its text is in a copy.
    if (this.isHidden && this.isKept) return;
    this.#isLeaving = true;
    try {
      let result = this.flush();
      for (let more = 3; result.status === 'merged' && more > 0; more--) result = this.flush();
    } finally {
      this.#isLeaving = false;
    }
  }

  /** Another editor of the file has saved. */
  sync(saved: FileVersion): void {
    if (this.#isDirty && this.text !== saved.text) {
      reconcileWithDisk(this);
      return;
    }
    this.apply(saved.text);
    this.adopt(saved);
  }

  onExternal(events: readonly WatchEvent[]): void {
    if (this.#isFrozen) return;
    if (this.#renameDetector.isRunning || events.some(({ path }) => path === this.path)) reconcileWithDisk(this, true);
    if (this.#halted?.mayPass) this.#schedule();
  }

  /**
   * Whether the shared text has all that this version of the file brings. One that the editor had on the disk before was
   * put back there: unless by the others, it counts as new.
   */
  knows({ text }: FileVersion, live: CoeditHooks): boolean {
    return live.known(text, this.#replacing(text));
  }

  #replacing(text: string): string | undefined {
    return this.#earlier.includes(text) ? this.saved : undefined;
  }

  /**
   * A file that the shared text doesn't know may be a peer's save whose edits are still on their way: merged now, they
   * would stand twice. True while the others are asked; the session then goes on by itself. A file that never comes to
   * rest is not waited for without end, since nothing is saved meanwhile.
   */
  waitsFor(disk: FileVersion, live: CoeditHooks): boolean {
    this.#waitingSince ??= Date.now();
    if (Date.now() - this.#waitingSince > longestWaitMs) return false;
    if (this.#isAsking) return true;
    const { base } = this;
    const onAnswered = (isFirst: boolean) => {
      this.#isAsking = false;
      if (this.isClosing || this.#isFrozen) return;
      // The answers hold for this version only: the file may be somebody's next save by now.
      const isOwnJob = isFirst || this.knows(disk, live) || isOnDisk(this.path, disk);
      if (this.base === base && isOwnJob && live.active()) reconcileWith(this, disk);
      reconcileWithDisk(this, true);
    };
    this.#isAsking = live.askOthers?.(disk.text, this.#replacing(disk.text), onAnswered) ?? false;
    return this.#isAsking;
  }

  /** Whether a changed file is left until the room is there, which brings the words of the others as they were typed. */
  waitsForRoom(): boolean {
    this.#waitingSince = null;
    return (this.#isDirty || this.hooks !== undefined) && this.#isRoomExpected;
  }

  setFrozen(frozen: boolean): void {
    if (frozen === this.#isFrozen) return;
    this.#isFrozen = frozen;
    if (!frozen) reconcileWithDisk(this);
  }

  /** The file was read. One that counted as deleted has been put back. */
  onFound(): void {
    this.#renameDetector.end();
    if (this.#halted === null || this.base.hash !== '') return;
    this.#halted = null;
    this.#expectSave();
  }

  /** The file can't be read. Where it was moved, the editor goes on. When it was deleted, the next save makes it anew. */
  onUnreadable(error: unknown): SaveResult {
    if (!isGone(this.path)) return this.cannotReconcile(errorText(error));
    const isYetToBeMade = this.base.hash === '' && this.saved === '' && !this.isHalted;
    if (isYetToBeMade || (this.isHidden && this.isSaved)) return { status: 'clean' };
    const { path, hooks } = this;
    const texts = [this.saved, this.text, ...this.#earlier, ...this.tried];
    const outcome = this.#renameDetector.look({ path, texts, isKnown: hooks?.known }, this.#isLeaving);
    if (outcome === 'moved') return this.#resumeAtNewPath();
    const message = `${path} was deleted outside the app; unsaved text in this tab is the only copy`;
    const isTold = this.isHalted && this.base.hash === '';
    if (outcome === 'sought' && !isTold && this.#isDirty) this.#schedule();
    if (outcome === 'sought' || isTold) return { status: 'failed', message };
    this.base = { ...this.base, hash: '' };
    return this.#halt(message, message, 'the file was deleted outside the app', false);
  }

  /** The file is somewhere else, and so is the session by now. */
  #resumeAtNewPath(): SaveResult {
    try {
      const disk = readVersion(this.path, this.base);
      // The new name may have been made before the last save: what that version lacks was typed since, and not deleted.
      if (this.#earlier.includes(disk.text)) this.growFrom(disk);
    } catch (error) {
      return this.cannotReconcile(errorText(error));
    }
    return reconcileWithDisk(this, !this.#isLeaving);
  }

  cannotReconcile(reason: string): SaveResult {
    return this.#halt(`${this.path}: cannot reconcile external change: ${reason}`, reason);
  }

  /** File and editor were changed in the same places. Both stay as they are until the user decides. */
  onConflict(disk: FileVersion): SaveResult {
    this.#halt(
      `${this.path} changed outside the app while you were editing`,
      'conflict',
      'it was changed elsewhere, too',
      false,
    );
    const isKnown = disk.text === this.#reported?.text;
    this.#reported = disk;
    if (!isKnown) this.#options.onConflict?.(disk.text);
    return { status: 'conflict' };
  }

  /**
   * Changes the editor's text to one from the disk, or joined with it. What is joined with words of the user can be undone,
   * as one step; a text that only follows the disk can't.
   */
  apply(text: string, isJoined = false): void {
    if (this.#lastText !== null) {
      this.#lastText = text;
      return;
    }
    if (this.hooks) {
      this.hooks.apply(text);
      return;
    }
    const changes = shiftToWordBoundaries(this.text, diffLines(this.text, text));
    if (changes.length === 0) return;
    const step = isJoined ? isolateHistory.of('full') : Transaction.addToHistory.of(false);
    this.#view.dispatch({ changes, filter: false, annotations: [fromDisk.of(true), step] });
  }

  /** The editor holds just what is on the disk. */
  adopt(disk: FileVersion): void {
    this.base = disk;
    this.#settle();
  }

  /** The editor has taken in what is new on the disk, and holds more. Whatever had stopped saving, it is worth a try now. */
  growFrom(disk: FileVersion): void {
    this.base = disk;
    this.#halted = null;
    this.#reported = null;
    this.#remember(disk.text);
    this.#expectSave();
  }

  /** The editor shows the others' text now, and has yet to take in what is on the disk. */
  growAnew(text: string): void {
    this.#base = { text, hash: '', savedAt: 0 };
    this.tried = [];
  }

  /** The disk has changed, but to nothing that the editor lacks. */
  moveBase(disk: FileVersion): void {
    this.base = disk;
    this.#reported = null;
    this.#waitingSince = null;
    this.#options.onSaved?.(disk.hash);
    this.#expectSave();
  }

  /**
   * Takes up saving again. The next save replaces the version that the user was told of. Where the file has changed once
   * more, it is refused and looks again: nobody has seen that text yet.
   */
  resume(version?: { readonly text: string; readonly hash: string }): void {
    if (this.#reported) this.base = this.#reported;
    this.#halted = null;
    this.#reported = null;
    this.#copy = null;
    if (version) {
      this.base = { ...version, savedAt: Date.now() };
    } else {
      try {
        const disk = readVersion(this.path, this.base);
        if (disk.text === this.saved) this.base = disk;
      } catch (error) {
        this.onUnreadable(error);
        return;
      }
    }
    if (this.isSaved) this.#markClean();
    else this.#expectSave();
  }

  /** A file doesn't move, nor go to the trash, without the text that its editor holds. */
  #saveBeforeMove(place: string): void {
    if (!isAtOrUnder(this.path, place)) return;
    this.saveForGood();
    // Saving may have found that another program has moved the file out of there.
    if (!this.isSaved && isAtOrUnder(this.path, place))
      throw new Error(`${this.path} has text that could not be saved, so it stays where it is`);
  }

  #follow(path: string): void {
    if (path === this.path) return;
    removeSession(this.#view, this);
    this.path = path;
    addSession(this.#view, this);
    this.#options.onMoved?.(path);
    // It counted as deleted.
    if (this.#halted === null || !this.#renameDetector.isRunning) return;
    this.#halted = null;
    this.#expectSave();
  }

  #write(text: string, whenRefused: WhenRefused): SaveResult {
    const isNew = this.base.hash === '';
    let hash: string;
    try {
      // First, so that the others never find a file of which they have had no word.
      if (this.hooks?.active()) this.#remember(text);
      hash = replaceVersion(this.path, text, this.base);
    } catch (error) {
      const reason = errorText(error);
      if (isConflict(error)) return this.#lookAgain(text, whenRefused, reason);
      if (text !== this.saved && text !== this.tried.at(-1)) this.tried = [...this.tried.slice(1 - triedLimit), text];
      return this.#halt(`${this.path}: ${reason}`, reason);
    }
    this.base = { text, hash, savedAt: Date.now() };
    if (this.#copy) removeCopy(this.#copy);
    this.#settle();
    notifyNoteWritten(this.path);
    if (isNew) this.#options.onCreated?.();
    for (const sibling of siblingsOf(this)) sibling.sync(this.base);
    return { status: 'saved', hash };
  }

  /** The file was no longer the expected one. */
  #lookAgain(text: string, whenRefused: WhenRefused, refusal: string): SaveResult {
    refreshHash(this.path);
    const isLive = !this.isClosing && this.hooks?.active() === true;
    const result = reconcileWithDisk(this, whenRefused === 'wait' || isLive);
    if (result.status !== 'clean' || !this.#isDirty) return result;
    this.#schedule();
    if (whenRefused === 'wait') return result;
    if (this.#isAsking) return this.#joinInFile(refusal);
    return whenRefused === 'retry' ? this.#write(text, 'fail') : { status: 'failed', message: refusal };
  }

  /**
   * A text that can't wait until the others have answered is joined with theirs in the file only: in the shared text, letters
   * that are still on their way would stand twice.
   */
  #joinInFile(refusal: string): SaveResult {
    const { text, base, hooks } = this;
    try {
      const disk = readVersion(this.path, base);
      const theirs = disk.text === this.#joined?.text ? this.#joined.theirs : disk.text;
      const joined = hooks?.merge(base, text, theirs) ?? null;
      if (joined === null) return { status: 'failed', message: refusal };
      hooks?.remember(joined, theirs);
      const hash = replaceVersion(this.path, joined, disk);
      this.#joined = { text: joined, own: text, theirs };
      return { status: 'saved', hash };
    } catch (error) {
      return { status: 'failed', message: errorText(error) };
    }
  }

  #preserve(reason: string): void {
    const told = this.#halted?.told ?? reason;
    try {
      this.#copy = keepInCopy(this.path, this.text, this.base.hash, this.#copy);
      this.#options.onTrouble?.({ reason: told, copy: this.#copy.path });
      reportVaultError(`${this.path} could not be saved; your version is in ${this.#copy.path}`);
    } catch (error) {
      this.#copy = null;
      this.#options.onTrouble?.({ reason: told, copy: null });
      if (this.isHalted) this.#schedule(retryMs);
      reportVaultError(
        `${this.path} could not be saved (${reason}) and no sidecar could be written (${errorText(error)}); its text is still in the open tab`,
      );
    }
  }

  /** What a closing editor has taken from the disk never reached the shared text: the others must not take it as known. */
  #remember(text: string): void {
    if (!this.isClosing || this.text === this.#view.state.doc.toString()) this.hooks?.remember(text);
  }

  /** Editor and disk agree. */
  #settle(): void {
    this.#halted = null;
    this.#reported = null;
    this.#copy = null;
    this.#remember(this.saved);
    this.#markClean();
    this.#options.onSaved?.(this.base.hash);
  }

  #expectSave(): void {
    this.#markDirty();
    this.#schedule();
  }

  #markDirty(): void {
    if (this.#isDirty) return;
    this.#isDirty = true;
    this.#options.onDirty?.(true);
  }

  #markClean(): void {
    this.#waitingSince = null;
    if (!this.#isDirty) return;
    this.#isDirty = false;
    this.#options.onDirty?.(false);
  }

  #schedule(delay = saveDelayMs): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#onTimer(), delay);
    this.#deadline ??= setTimeout(() => this.#onTimer(), longestSaveDelayMs);
  }

  /** Where the user has to decide, only the copy is kept up to date: pages can die without a word. */
  #onTimer(): void {
    this.#cancelTimer();
    if (this.isHalted && this.isKept) return;
    if (this.#halted?.mayPass === false) this.#preserve(this.#halted.reason);
    else this.save();
  }

  #cancelTimer(): void {
    clearTimeout(this.#timer);
    clearTimeout(this.#deadline);
    this.#deadline = undefined;
  }

  /** Stops saving after each pause. The user types on, and every `flush` still tries. */
  #halt(message: string, reason: string, told = reason, mayPass = true): SaveResult {
    this.#halted = { reason, told, mayPass };
    this.#options.onTrouble?.({ reason: told, copy: null });
    this.#schedule();
    reportVaultError(message);
    return { status: 'failed', message: reason };
  }
}
