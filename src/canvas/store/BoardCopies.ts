import type { CanvasFile } from '../../bridge/records/boards';
import { type ConflictCopy, keepInCopy } from '../../editor/autosave/conflictCopy';
import type { FileVersion } from '../../editor/autosave/fileVersion';
import { isContinued } from './reconcileBoard';

type BoardCopy = ConflictCopy & { readonly doc: CanvasFile };

/** The conflict copies beside a board's file. All functions fail when a copy can't be written. */
export class BoardCopies {
  /** Where the user's board is while it can't be saved. */
  #mine: BoardCopy | null = null;
  /** The version of somebody else whose text gave way to what the user writes. */
  #theirs: BoardCopy | null = null;

  /** `path` tells where the board is. */
  constructor(private readonly path: () => string) {}

  /** The path of the copy that holds exactly this board, if there is one. */
  pathOf(doc: CanvasFile): string | null {
    return this.#mine?.doc === doc ? this.#mine.path : null;
  }

  /** The board is saved, and the next copy is a new one. */
  forgetMine(): void {
    this.#mine = null;
  }

  /** Answers the copy's path. */
  keepMine(doc: CanvasFile, text: string, base: FileVersion): string {
    this.#mine = { ...keepInCopy(this.path(), text, base.hash, this.#mine), doc };
    return this.#mine.path;
  }

  /** Null when a copy that was told of goes on: somebody who writes on in one card doesn't get a copy for every word. */
  keepTheirs(doc: CanvasFile, disk: FileVersion): string | null {
    const known = this.#theirs && isContinued(this.#theirs.doc, doc) ? this.#theirs : null;
    this.#theirs = { ...keepInCopy(this.path(), disk.text, disk.hash, known, 'external'), doc };
    return this.#theirs.path === known?.path ? null : this.#theirs.path;
  }
}
