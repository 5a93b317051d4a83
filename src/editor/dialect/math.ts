import type { InlineContext, MarkdownConfig } from '@lezer/markdown';
import { findClosingMark, isFirstOnLine } from './closingMark';
import { markdownNodeNames, nodeStyles } from './nodeNames';

/**
 * "$x$" within a line and "$$x$$", which may go over several lines of its paragraph: the closing "$$" then stands first on
 * its line, behind blanks where it is in a list or a quote. "$$ x $$" is one where it has whole lines for itself.
 */
export const OrvuMath: MarkdownConfig = {
  defineNodes: nodeStyles.math,
  parseInline: [{ name: 'OrvuMath', after: 'LinkEnd', parse: parseMath }],
};

function parseMath(cx: InlineContext, next: number, start: number): number {
  if (next !== 36 /* $ */) return -1;
  const block = cx.char(start + 1) === 36;
  const mark = block ? '$$' : '$';
  const from = start + mark.length;
  const first = cx.char(from);
  if (!block && (first === 32 || first === 9 || first === 10)) return -1;
  const close = block
    ? findClosingMark(cx, mark, from, '\n\n', isFirstOnLine(cx.text, start - cx.offset) ? 'first or last' : 'first')
    : findClosingMark(cx, mark, from, '\n');
  const end = close + mark.length;
  // "$5 and 6$7" are prices.
  if (close <= from || isDigit(cx.char(end))) return -1;
  return cx.addElement(
    cx.elt(block ? markdownNodeNames.blockMath : markdownNodeNames.inlineMath, start, end, [
      cx.elt(markdownNodeNames.mathMark, start, from),
      cx.elt(markdownNodeNames.mathMark, close, end),
    ]),
  );
}

function isDigit(code: number): boolean {
  return code >= 48 && code <= 57;
}
