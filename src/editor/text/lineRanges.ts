import {
  type EditorSelection,
  type Line,
  type RangeSet,
  type RangeValue,
  EditorSelection as Selection,
  type Text,
} from '@codemirror/state';

export interface TextRange {
  readonly from: number;
  readonly to: number;
}

/** The start of every line from the line of `from` to the line of `to`. */
export function lineStartsInRange(doc: Text, from: number, to: number): number[] {
  const starts: number[] = [];
  const last = doc.lineAt(to).from;
  for (let line = doc.lineAt(from); ; line = doc.lineAt(line.to + 1)) {
    if (line.from > last) return starts;
    starts.push(line.from);
    if (line.from === last) return starts;
  }
}

/** The start of every line of what two ranges have in common; none where they lie apart. */
export function lineStartsInOverlap(doc: Text, from: number, to: number, otherFrom: number, otherTo: number): number[] {
  const start = Math.max(from, otherFrom);
  const end = Math.min(to, otherTo);
  return start <= end ? lineStartsInRange(doc, start, end) : [];
}

/** Whether nothing but blanks and tabs stands between two positions. */
export function isBlankBetween(doc: Text, from: number, to: number): boolean {
  return from <= to && /^[ \t]*$/.test(doc.sliceString(from, to));
}

export function sameRange(a: TextRange | null, b: TextRange | null): boolean {
  return a?.from === b?.from && a?.to === b?.to;
}

/**
 * A position strictly inside one of the ranges moves to its start or its end: the nearer one unless told, the start where
 * both are as near.
 */
export function snapOutOfAtomicRange(ranges: RangeSet<RangeValue>, position: number, toStart?: boolean): number {
  let place = position;
  ranges.between(position, position, (from, to) => {
    if (from >= position || to <= position) return undefined;
    place = (toStart ?? position - from <= to - position) ? from : to;
    return false;
  });
  return place;
}

/**
 * The selection with each caret where `place` puts it, for carets that would stand in hidden text. Selected text stays
 * as it is. Null when nothing moves.
 */
export function moveCarets(selection: EditorSelection, place: (caret: number) => number): EditorSelection | null {
  const ranges = selection.ranges.map((range) => {
    const caret = range.empty ? place(range.head) : range.head;
    return caret === range.head ? range : Selection.cursor(caret, 0, undefined, range.goalColumn);
  });
  const moved = ranges.some((range, index) => range !== selection.ranges[index]);
  return moved ? Selection.create(ranges, selection.mainIndex) : null;
}

/** Where the blanks and tabs end that stand at a position of a line. */
export function blanksAfter({ text, from }: Line, position: number): number {
  let end = position - from;
  while (text[end] === ' ' || text[end] === '\t') end += 1;
  return from + end;
}
