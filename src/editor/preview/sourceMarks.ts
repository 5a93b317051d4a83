import type { Text } from '@codemirror/state';
import { isBlankBetween } from '../text/lineRanges';
import type { MarkSide } from './markWidgets';

/** Marks that stand together and are drawn as one: "> >", "***". */
export interface SourceMark {
  readonly from: number;
  /** Where its own characters end. */
  readonly glyphTo: number;
  /** Hangs in the margin before the line. */
  readonly rail: boolean;
  readonly side: MarkSide;
  /** Takes the blanks behind it along, so that the text begins where all texts do. */
  readonly opensText: boolean;
}

/** Collects the marks of a text in their order, and joins those that belong together. */
export class SourceMarks {
  readonly found: SourceMark[] = [];

  constructor(private readonly doc: Text) {}

  add(mark: SourceMark): void {
    const last = this.found.at(-1);
    if (last && mark.from < last.glyphTo) return;
    if (last && this.belongTogether(last, mark)) this.found[this.found.length - 1] = { ...last, glyphTo: mark.glyphTo };
    else this.found.push(mark);
  }

  private belongTogether(last: SourceMark, next: SourceMark): boolean {
    if (last.rail !== next.rail) return false;
    if (last.rail) return isBlankBetween(this.doc, last.glyphTo, next.from);
    // Between the halves of "[[]]" someone is about to write.
    const isOneSide = (last.side === 'open') === (next.side === 'open');
    return last.glyphTo === next.from && isOneSide;
  }
}
