import type { InlineContext, MarkdownConfig } from '@lezer/markdown';
import { codePointAt, isBlockIdChar, isTagChar, isTagStartChar, tagBoundaryBefore } from './characterClasses';
import { findClosingMark } from './closingMark';
import { markdownNodeNames, nodeStyles } from './nodeNames';

/** A tag, such as "#garden/beds". */
export const OrvuTag: MarkdownConfig = {
  defineNodes: nodeStyles.tags,
  parseInline: [{ name: 'OrvuTag', after: 'LinkEnd', parse: parseTag }],
};

/** "==marked==", within one line. */
export const OrvuHighlight: MarkdownConfig = {
  defineNodes: nodeStyles.highlights,
  parseInline: [{ name: 'OrvuHighlight', after: 'LinkEnd', parse: parseHighlight }],
};

/** "^a1b2" at the end of a line: the name by which links reach its block. */
export const OrvuBlockId: MarkdownConfig = {
  defineNodes: nodeStyles.blockIds,
  parseInline: [{ name: 'OrvuBlockId', after: 'LinkEnd', parse: parseBlockId }],
};

/** "Wow![^1]" is an exclamation and a footnote reference, and no picture. */
export const OrvuExclamation: MarkdownConfig = {
  parseInline: [{ name: 'OrvuExclamation', before: 'Image', parse: passOverExclamation }],
};

/** No footnote has a longer id. */
const longestReference = 200;

function passOverExclamation(cx: InlineContext, next: number, start: number): number {
  if (next !== 33 /* ! */ || cx.char(start + 2) !== 94 /* ^ */) return -1;
  const text = cx.slice(start + 1, Math.min(cx.end, start + longestReference));
  return /^\[\^[^\]\s]+\](?!\()/.test(text) ? start + 1 : -1;
}

function parseTag(cx: InlineContext, next: number, start: number): number {
  if (next !== 35 /* # */ || !tagBoundaryBefore(cx, start)) return -1;
  let code = codePointAt(cx, start + 1);
  if (!isTagStartChar(code)) return -1;
  let end = start + 1;
  while (isTagChar(code)) {
    end += code > 0xffff ? 2 : 1;
    code = codePointAt(cx, end);
  }
  return cx.addElement(
    cx.elt(markdownNodeNames.tag, start, end, [cx.elt(markdownNodeNames.tagMark, start, start + 1)]),
  );
}

function parseHighlight(cx: InlineContext, next: number, start: number): number {
  if (next !== 61 /* = */ || cx.char(start + 1) !== 61) return -1;
  if (start > cx.offset && cx.char(start - 1) === 61) return -1;
  const first = cx.char(start + 2);
  if (first === 61 || first === 32 || first === 9 || first === 10) return -1;
  const close = findClosingMark(cx, '==', start + 2, '\n');
  if (close < 0) return -1;
  return cx.addElement(
    cx.elt(markdownNodeNames.highlight, start, close + 2, [
      cx.elt(markdownNodeNames.highlightMark, start, start + 2),
      // One "=" on either side goes along: a tag or a block id needs a blank or the text's edge, and this is neither.
      ...cx.parser.parseInline(cx.slice(start + 1, close + 1), start + 1),
      cx.elt(markdownNodeNames.highlightMark, close, close + 2),
    ]),
  );
}

function parseBlockId(cx: InlineContext, next: number, start: number): number {
  if (next !== 94 /* ^ */) return -1;
  if (start > cx.offset && !isBlank(cx.char(start - 1)) && cx.char(start - 1) !== 10) return -1;
  let end = start + 1;
  while (isBlockIdChar(cx.char(end))) end += 1;
  if (end === start + 1) return -1;
  let rest = end;
  while (isBlank(cx.char(rest)) || cx.char(rest) === 13) rest += 1;
  if (rest < cx.end && cx.char(rest) !== 10) return -1;
  return cx.addElement(cx.elt(markdownNodeNames.blockId, start, end));
}

function isBlank(code: number): boolean {
  return code === 32 || code === 9;
}
