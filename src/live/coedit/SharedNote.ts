import { Awareness } from 'y-protocols/awareness';
import * as Y from 'yjs';
import { diffLines } from '../../shared/text/lineDiff';
import { mergeText } from '../../shared/text/mergeText';
import { RecentHashes } from './hashList';
import { removeDuplicateTicks } from './removeDuplicateTicks';
import { applyTextChanges, sharedTextName } from './sharedText';

const deletionLimit = 100;

/** The Yjs document in which people write a note together. It outlasts a break of the connection. */
export class SharedNote {
  /** It keeps what was deleted: a tick may still arrive for a task that is gone. */
  readonly doc = new Y.Doc({ gc: false });
  readonly text = this.doc.getText(sharedTextName);
  readonly awareness = new Awareness(this.doc);
  /** Each bound editor adds its own origin, so only typing can be undone. */
  readonly undo = new Y.UndoManager(this.text, { trackedOrigins: new Set() });
  /** Of the texts that it has had lately. */
  readonly recentHashes = new RecentHashes();

  /** The last ones, oldest first. */
  #deletions: readonly { readonly at: number; readonly items: Y.Transaction['deleteSet'] }[] = [];

  constructor() {
    this.awareness.setLocalState(null);
    removeDuplicateTicks(this.text);
    this.doc.on('afterTransaction', ({ deleteSet: items }) => {
      if (items.clients.size > 0) this.#deletions = [...this.#deletions, { at: Date.now(), items }].slice(-deletionLimit);
    });
  }

  /** Replaces the whole text, where it differs. */
  readonly write = (text: string): void => applyTextChanges(this.text, diffLines(this.text.toString(), text));

  /**
   * Joins the text with a file that has grown from `base`, the version here since some moment. A word that was saved and then
   * undone is still in such a file, and would look new: so the file is first joined with the text as if nothing had been
   * deleted since. Null when they overlap.
   */
  mergedWith(base: string, since: number, theirs: string): string | null {
    const now = this.text.toString();
    const full = this.#textWithDeleted(since);
    const merged = mergeText(base, full, theirs);
    return (merged === null ? null : mergeText(full, now, merged)) ?? mergeText(base, now, theirs);
  }

  #textWithDeleted(since: number): string {
    const deleted = Y.mergeDeleteSets(this.#deletions.filter(({ at }) => at >= since).map(({ items }) => items));
    let text = '';
    for (let item = this.text._start; item; item = item.right) {
      const isThere = !item.deleted || Y.isDeleted(deleted, item.id);
      if (isThere && item.content instanceof Y.ContentString) text += item.content.str;
    }
    return text;
  }

  destroy(): void {
    for (const part of [this.awareness, this.undo, this.doc]) part.destroy();
  }
}
