import * as Y from 'yjs';

type DeleteSet = Y.Transaction['deleteSet'];

/** News is at most this late. */
const freshMs = 30_000;

/** Remembers what was deleted lately: a file that still has it may have been written by somebody who didn't know yet. */
export class FreshDeletions {
  #latest: readonly { readonly at: number; readonly deleted: DeleteSet }[] = [];

  constructor(doc: Y.Doc) {
    doc.on('afterTransaction', ({ deleteSet }: Y.Transaction) => {
      if (deleteSet.clients.size === 0) return;
      const now = Date.now();
      this.#latest = [...this.#latest.filter(({ at }) => now - at < freshMs), { at: now, deleted: deleteSet }];
    });
  }

  readonly isFresh = ({ id }: Y.Item): boolean =>
    this.#latest.some(({ at, deleted }) => Date.now() - at < freshMs && Y.isDeleted(deleted, id));
}
