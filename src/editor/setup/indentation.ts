import { countColumn, type Text } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { blanksAfter } from '../text/lineRanges';

/** What a line begins with before its words and the mark of an item. */
export const indentOf = (text: string): string => /^[\s>]*/.exec(text)?.[0] ?? '';

/** The part of an indentation that belongs to a quote. */
export const quoteOf = (indent: string): string => /.*> ?|/.exec(indent)?.[0] ?? '';

/** One more than the quotes around what has an indentation. */
export const depthOf = (indent: string): number => indent.split('>').length;

/** The column that an indentation ends at. */
export const columnOf = (indent: string): number => countColumn(indent, 4);

/** The part of an indentation that lies in no more quotes than another one. */
export const inQuoteOf = (other: string, indent: string): string => indent.split('>', depthOf(other)).join('>');

/** How many columns further in than another one an indentation leads. Less than none out of its quote. */
export const columnsInside = (other: string, indent: string): number =>
  depthOf(indent) < depthOf(other) ? -1 : columnOf(inQuoteOf(other, indent)) - columnOf(other);

/** An indentation that leads as far in as a position. Another item may begin on the same line. */
export const indentTo = (doc: Text, position: number): string =>
  doc.sliceString(doc.lineAt(position).from, position).replace(/[^\s>]/g, ' ');

/** The indentation of what stands in an item. */
export const indentInside = (doc: Text, mark: SyntaxNode): string =>
  indentTo(doc, blanksAfter(doc.lineAt(mark.to), mark.to));

/** From one indentation to another. */
export interface Move {
  readonly from: string;
  readonly to: string;
}

/** An indentation that moves with another one. One that leads less far in, or into another quote, stays. */
export const moveIndent = (indent: string, { from, to }: Move): string =>
  indent.startsWith(from) && depthOf(from) === depthOf(to) ? to + indent.slice(from.length) : indent;
