import * as Y from 'yjs';
import { coeditExternalOrigin } from './sharedText';

type DeleteSet = Y.Transaction['deleteSet'];

/** News is at most this late. */
const freshMs = 30_000;

interface Deletion {
  readonly at: number;
  readonly deleted: DeleteSet;
  /** By Yjs client, how many letters the file had had when it was made. */
  readonly savedBefore: ReadonlyMap<number, number>;
  /** Whether the file lacks it by now, too. */
  readonly isSaved: boolean;
}

/** Remembers what was deleted lately: a file that still has it may have been written by somebody who didn't know yet. */
export class FreshDeletions {
  #latest: readonly Deletion[] = [];
  #saved: ReadonlyMap<number, number> = new Map();

  constructor(private readonly doc: Y.Doc) {
    doc.on('afterTransaction', ({ deleteSet, origin, afterState }: Y.Transaction) => {
      if (deleteSet.clients.size === 0) return;
      const now = Date.now();
      const isSaved = origin === coeditExternalOrigin;
      const savedBefore = isSaved ? afterState : this.#saved;
      this.#latest = [
        ...this.#latest.filter(({ at }) => now - at < freshMs),
        { at: now, deleted: deleteSet, savedBefore, isSaved },
      ];
    });
  }

  /** The file has the document's text. */
  onSaved(): void {
    this.#latest = this.#latest.map((deletion) => ({ ...deletion, isSaved: true }));
    this.#saved = Y.decodeStateVector(Y.encodeStateVector(this.doc));
  }

  /** Deletes the same in another document of this note, where it may not have arrived. */
  repeatIn(doc: Y.Doc): void {
    doc.transact((transaction) => {
      for (const { deleted } of this.#latest)
        Y.iterateDeletedStructs(transaction, deleted, (item) => item.delete(transaction));
    });
  }

  /** Whether it was deleted here, be it long ago. */
  has(id: Y.ID): boolean {
    return this.#latest.some(({ deleted }) => Y.isDeleted(deleted, id));
  }

  /** Whoever writes again what the file had, and has lost, knows of that. */
  readonly isFresh = (id: Y.ID): boolean =>
    this.#latest.some(
      ({ at, deleted, savedBefore, isSaved }) =>
        Date.now() - at < freshMs &&
        !(isSaved && id.clock < (savedBefore.get(id.client) ?? 0)) &&
        Y.isDeleted(deleted, id),
    );
}
