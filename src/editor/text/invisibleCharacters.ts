import type { Line, Text } from '@codemirror/state';

export const byteOrderMark = '\uFEFF';

export const hasByteOrderMark = (doc: Text) => doc.sliceString(0, 1) === byteOrderMark;

/** Whether a "\r" stands right before `position`. */
export const endsWithReturn = (doc: Text, position: number) => doc.sliceString(position - 1, position) === '\r';

/** Whether `position` lies between the "\r" and the "\n" of a Windows line end. */
export const splitsLineEnd = (doc: Text, position: number) => doc.sliceString(position - 1, position + 1) === '\r\n';

/** A line as people see it, without the "\r" of a Windows line end and the byte-order mark before the text. */
export interface WrittenLine {
  readonly from: number;
  readonly to: number;
  readonly text: string;
}

/** What commands read and change of a line, so that its invisible characters stay where they are. */
export function writtenLine(doc: Text, { number, from, text }: Line): WrittenLine {
  const start = number === 1 && hasByteOrderMark(doc) ? 1 : 0;
  const end = text.length - (text.endsWith('\r') ? 1 : 0);
  return { from: from + start, to: from + end, text: text.slice(start, end) };
}
