import * as Y from 'yjs';

/** More than the ids of all `Y.Doc`s. */
export const lateIds = 2 ** 32;

/**
 * The shared text of a note. Of what several write at one place at the same moment, Yjs puts first what has the lowest id. So
 * a break at the end of a line gets a high one: who still writes there finishes their word, and the new line begins below.
 */
export class NoteText extends Y.Text {
  override insert(index: number, text: string): void {
    const id = this.doc?.clientID ?? 0;
    this.insertAs(/^\r?\n/.test(text) && this.#endsLine(index) ? id + lateIds : id, index, text);
  }

  /** Looks at one letter: of a long note, the whole text takes long to build. */
  #endsLine(index: number): boolean {
    const { item: next } = Y.createRelativePositionFromTypeIndex(this, index);
    if (!next || !this.doc) return true;
    const { id, content } = Y.getItem(this.doc.store, next);
    return content instanceof Y.ContentString && /[\r\n]/.test(content.str.charAt(next.clock - id.clock));
  }

  insertAs(id: number, index: number, text: string): void {
    const { doc } = this;
    if (!doc) return;
    const ownId = doc.clientID;
    doc.clientID = id;
    try {
      super.insert(index, text);
    } finally {
      doc.clientID = ownId;
    }
  }
}
