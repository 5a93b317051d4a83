import * as Y from 'yjs';
import { coeditExternalOrigin } from './sharedText';

type DeleteSet = Y.Transaction['deleteSet'];

/** News is at most this late. */
const freshMs = 30_000;

/** Remembers what was deleted lately: a file that still has it may have been written by somebody who didn't know yet. */
export class FreshDeletions {
  #latest: readonly { readonly at: number; readonly isFromFile: boolean; readonly deleted: DeleteSet }[] = [];

  constructor(doc: Y.Doc) {
    doc.on('afterTransaction', ({ deleteSet, origin }: Y.Transaction) => {
      if (deleteSet.clients.size === 0) return;
      const now = Date.now();
      const latest = { at: now, isFromFile: origin === coeditExternalOrigin, deleted: deleteSet };
      this.#latest = [...this.#latest.filter(({ at }) => now - at < freshMs), latest];
    });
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

  /** Whoever writes again what the file had lost knows of that. */
  readonly isFresh = (id: Y.ID): boolean =>
    this.#latest.some(
      ({ at, isFromFile, deleted }) => !isFromFile && Date.now() - at < freshMs && Y.isDeleted(deleted, id),
    );
}
