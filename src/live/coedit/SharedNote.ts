import { Awareness } from 'y-protocols/awareness';
import * as Y from 'yjs';
import { sha256Hex } from '../../bridge/sha256';
import type { FileVersion } from '../../editor/autosave/fileVersion';
import { diffLines } from '../../shared/text/lineDiff';
import { mergeText } from '../../shared/text/mergeText';
import { withSharedChanges } from '../../shared/text/withSharedChanges';
import { RecentHashes } from './hashList';
import { NoteText } from './NoteText';
import { removeDuplicateTicks } from './removeDuplicateTicks';
import { applyTextChanges, sharedTextName } from './sharedText';

const stateMs = 1000;
const stateLimit = 100;

/** The Yjs document in which people write a note together. It outlasts a break of the connection. */
export class SharedNote {
  /** It keeps what was deleted: a tick may still arrive for a task that is gone. */
  readonly doc = new Y.Doc({ gc: false });
  readonly text = this.doc.get(sharedTextName, NoteText);
  readonly awareness = new Awareness(this.doc);
  /** Each bound editor adds its own origin, so only typing can be undone. */
  readonly undo = new Y.UndoManager(this.text, { trackedOrigins: new Set() });
  /** Of the texts that it has had lately. */
  readonly recentHashes = new RecentHashes();
  /** Hashes of the texts that the file has had since the connection went. */
  readonly savedAway = new Set<string>();

  /** How much each Yjs client had written, about every second, oldest first. */
  #states: readonly { readonly at: number; readonly clocks: ReadonlyMap<number, number> }[] = [];

  /** What was deleted when the connection went. */
  #deletedBefore = Y.createDeleteSet();

  #textBefore = '';
  /** Of the versions of the file from which that text had grown. */
  #hashesBefore: readonly string[] = [];

  constructor() {
    this.awareness.setLocalState(null);
    removeDuplicateTicks(this.text);
    this.doc.on('afterTransaction', ({ afterState: clocks }) => {
      const at = Date.now();
      const isDue = clocks.size > 0 && at - (this.#states.at(-1)?.at ?? 0) >= stateMs;
      if (isDue) this.#states = [...this.#states, { at, clocks }].slice(-stateLimit);
    });
  }

  /** Replaces the whole text, where it differs. */
  readonly write = (text: string): void => applyTextChanges(this.text, diffLines(this.text.toString(), text));

  /**
   * Joins the text, as an editor has it, with a file that has grown from `version`. A word that was saved and then undone is
   * still in such a file, and would look new: so the file is first joined with the text as if that word still stood there.
   * Where joining them at once leaves less, more of it was the same. Null when they overlap.
   */
  readonly merge = (version: FileVersion, mine: string, theirs: string): string | null => {
    const base = this.baseWith(theirs, version.text);
    const full = this.#textWithUndone(version.savedAt);
    const merged = mergeText(base, full, theirs);
    const ways = [merged === null ? null : mergeText(full, mine, merged), mergeText(base, mine, theirs)];
    return ways.filter((way) => way !== null).sort((one, other) => one.length - other.length)[0] ?? null;
  };

  /**
   * From what this text and another one have grown. Since a version of the file from before the break, words have come through
   * the room until then. Both have these, and they would else stand twice.
   */
  baseWith(theirs: string, version: string): string {
    const hash = sha256Hex(version);
    const last = this.#hashesBefore.at(-1);
    // The file may have come back to an older one since.
    const isBack = this.recentHashes.has(hash, last) || (this.savedAway.has(hash) && hash !== last);
    const isFromBefore = this.#hashesBefore.includes(hash) && !isBack;
    return isFromBefore ? withSharedChanges(version, this.#textBefore, theirs) : version;
  }

  /** The text with what was written since a moment and deleted again. */
  #textWithUndone(since: number): string {
    const { clocks } = this.#states.findLast(({ at }) => at <= since) ?? this.#states[0] ?? {};
    return this.#lettersWhere((client, clock, isDeleted) => !isDeleted || clock >= (clocks?.get(client) ?? 0));
  }

  /** The connection has gone, here or elsewhere: from now on another document may grow apart from this one. */
  startAlone(): void {
    this.#deletedBefore = Y.createDeleteSetFromStructStore(this.doc.store);
    this.#textBefore = this.text.toString();
    this.#hashesBefore = this.recentHashes.list();
    this.savedAway.clear();
  }

  /**
   * The text from which both documents have grown apart, with what each has deleted since. What one of them got through the
   * file is in both, too, though in other letters.
   */
  textInCommon({ doc, text }: SharedNote): string {
    const deletions = [this.#deletedBefore, Y.createDeleteSetFromStructStore(doc.store)];
    const letters = this.#lettersWhere((client, clock, isDeleted) => {
      const isGone = isDeleted && deletions.every((deleted) => Y.isDeleted(deleted, Y.createID(client, clock)));
      return clock < Y.getState(doc.store, client) && !isGone;
    });
    return letters && withSharedChanges(letters, this.#textBefore, text.toString());
  }

  /** The text that Yjs makes of both documents. */
  textJoinedWith({ doc }: SharedNote): string {
    const both = new Y.Doc();
    for (const part of [this.doc, doc]) Y.applyUpdate(both, Y.encodeStateAsUpdate(part));
    const text = both.getText(sharedTextName).toString();
    both.destroy();
    return text;
  }

  /** Of all letters that were ever here, in their order. */
  #lettersWhere(isMeant: (client: number, clock: number, isDeleted: boolean) => boolean): string {
    let text = '';
    for (let item = this.text._start; item; item = item.right) {
      const { id, deleted, content } = item;
      const letters = content instanceof Y.ContentString ? content.str : '';
      let from = 0;
      for (let at = 0; at <= letters.length; at++) {
        if (at < letters.length && isMeant(id.client, id.clock + at, deleted)) continue;
        text += letters.slice(from, at);
        from = at + 1;
      }
    }
    return text;
  }

  destroy(): void {
    for (const part of [this.awareness, this.undo, this.doc]) part.destroy();
  }
}
