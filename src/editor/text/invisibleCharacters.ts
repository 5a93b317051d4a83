import type { Text } from '@codemirror/state';

export const byteOrderMark = '\uFEFF';

export const hasByteOrderMark = (doc: Text) => doc.sliceString(0, 1) === byteOrderMark;

/** Whether a "\r" stands right before `position`. */
export const endsWithReturn = (doc: Text, position: number) => doc.sliceString(position - 1, position) === '\r';

/** Whether `position` lies between the "\r" and the "\n" of a Windows line end. */
export const splitsLineEnd = (doc: Text, position: number) => doc.sliceString(position - 1, position + 1) === '\r\n';
