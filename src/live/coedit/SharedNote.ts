import { Awareness } from 'y-protocols/awareness';
import * as Y from 'yjs';
import { diffLines } from '../../shared/text/lineDiff';
import { RecentHashes } from './hashList';
import { removeDuplicateTicks } from './removeDuplicateTicks';
import { applyTextChanges, sharedTextName } from './sharedText';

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

  constructor() {
    this.awareness.setLocalState(null);
    removeDuplicateTicks(this.text);
  }

  /** Replaces the whole text, where it differs. */
  readonly write = (text: string): void => applyTextChanges(this.text, diffLines(this.text.toString(), text));

  destroy(): void {
    for (const part of [this.awareness, this.undo, this.doc]) part.destroy();
  }
}
