import type { InlineContext, MarkdownConfig } from '@lezer/markdown';
import { markdownNodeNames, nodeStyles } from './nodeNames';

/** "[[Note|shown]]" and "![[picture.png]]". */
export const OrvuWikilink: MarkdownConfig = {
  defineNodes: nodeStyles.wikilinks,
  parseInline: [{ name: 'OrvuWikilink', before: 'Link', parse: parseWikilink }],
};

function parseWikilink(cx: InlineContext, next: number, start: number): number {
  if (next !== 91 /* [ */ && next !== 33 /* ! */) return -1;
  const bracket = next === 33 ? start + 1 : start;
  if (cx.char(bracket) !== 91 || cx.char(bracket + 1) !== 91) return -1;
  const from = bracket + 2;
  const to = findClosingBrackets(cx, from);
  if (to < 0) return -1;

  const name = markdownNodeNames;
  const children = [cx.elt(name.wikilinkMark, start, from)];
  const bar = cx.slice(from, to).indexOf('|');
  const barEnd = bar < 0 ? to : from + bar + 1;
  // In a table cell the bar is written "\|": the backslash is no part of the target.
  const barFrom = bar < 0 ? to : from + bar - (bar > 0 && cx.char(from + bar - 1) === 92 ? 1 : 0);
  if (barFrom > from) children.push(cx.elt(name.wikilinkTarget, from, barFrom));
  if (barEnd > barFrom) children.push(cx.elt(name.wikilinkMark, barFrom, barEnd));
  if (to > barEnd) children.push(cx.elt(name.wikilinkAlias, barEnd, to));
  children.push(cx.elt(name.wikilinkMark, to, to + 2));
  return cx.addElement(cx.elt(next === 33 ? name.embed : name.wikilink, start, to + 2, children));
}

function findClosingBrackets(cx: InlineContext, from: number): number {
  for (let position = from; position < cx.end; position += 1) {
    const code = cx.char(position);
    if (code === 93 /* ] */) return cx.char(position + 1) === 93 ? position : -1;
    if (code === 91 /* [ */ || code === 10) return -1;
  }
  return -1;
}
