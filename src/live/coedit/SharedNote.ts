import { Awareness } from 'y-protocols/awareness';
import * as Y from 'yjs';
import type { FileVersion } from '../../editor/autosave/fileVersion';
import { diffLines } from '../../shared/text/lineDiff';
import { mergeText } from '../../shared/text/mergeText';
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

  /** How much each Yjs client had written, about every second, oldest first. */
  #states: readonly { readonly at: number; readonly clocks: ReadonlyMap<number, number> }[] = [];

  /** What was deleted when the connection went. */
  #deletedBefore = Y.createDeleteSet();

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
   * Joins the text with a file that has grown from `base`. A word that was saved and then undone is still in such a file, and
   * would look new: so the file is first joined with the text as if that word still stood there. Where joining them at once
   * leaves less, more of it was the same. Null when they overlap.
   */
  mergedWith({ text: base, savedAt }: FileVersion, theirs: string): string | null {
    const now = this.text.toString();
    const full = this.#textWithUndone(savedAt);
    const merged = mergeText(base, full, theirs);
    const ways = [merged === null ? null : mergeText(full, now, merged), mergeText(base, now, theirs)];
    return ways.filter((way) => way !== null).sort((one, other) => one.length - other.length)[0] ?? null;
  }

  /** The text with what was written since a moment and deleted again. */
  #textWithUndone(since: number): string {
    const { clocks } = this.#states.findLast(({ at }) => at <= since) ?? this.#states[0] ?? {};
    return this.#lettersWhere((client, clock, isDeleted) => !isDeleted || clock >= (clocks?.get(client) ?? 0));
  }

  /** From now on another document may grow apart from this one. */
  startAlone(): void {
    this.#deletedBefore = Y.createDeleteSetFromStructStore(this.doc.store);
  }

  /** The text from which both documents have grown apart, with what each has deleted since. */
  textInCommon({ doc }: SharedNote): string {
    const deletions = [this.#deletedBefore, Y.createDeleteSetFromStructStore(doc.store)];
    return this.#lettersWhere((client, clock, isDeleted) => {
      const isGone = isDeleted && deletions.every((deleted) => Y.isDeleted(deleted, Y.createID(client, clock)));
      return clock < Y.getState(doc.store, client) && !isGone;
    });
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
