import type { InlineContext, MarkdownConfig } from '@lezer/markdown';
import { noteParser, type SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { noteNestingLimit, renderStepLimit } from '../../../src/shared/fileLimits';
import { mayHoldAddress } from '../index/outlineParser';
import { footnoteGrammar } from './footnoteGrammar';
import { paragraphCost } from './paragraphCost';

const mark = String.raw`[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])[ \t])`;
const rule = String.raw`[ \t>]*(?:[-*][ \t]*)+$`;
/** A rule "- - -" may be as long as it likes. */
const tooDeepMarks = new RegExp(`^(?!${rule})((?:${mark}){${noteNestingLimit}})(?=${mark})`, 'gm');

/** While a text is read: the labels that may have a definition somewhere in it, and the steps that are left. */
let labels: ReadonlySet<string> = new Set();
let stepsLeft = 0;

const readersGrammar: MarkdownConfig = {
  parseInline: [
    { name: 'PlainText', before: 'Escape', parse: passOverText },
    { name: 'PlainBrackets', before: 'Link', parse: passOverBrackets },
  ],
};
const parser = noteParser.configure([footnoteGrammar, readersGrammar]);

export interface ParsedNote {
  /** With line feeds only. All positions count in it. */
  readonly text: string;
  readonly root: SyntaxNode;
}

/** Reads a note, without its properties, as the editor does, and its footnotes too. */
export function parseNote(source: string): ParsedNote {
  const lines = source
    .replace(/^\uFEFF/, '')
    .replace(/\r\n?/g, '\n')
    .replaceAll('\0', '\uFFFD');
  // With a line feed in front, a rule "---" at the start is no beginning of properties.
  const text = `\n${lines}`.replace(tooDeepMarks, '$1\\');
  labels = new Set(Array.from(text.matchAll(definedLabel), ([, label = '']) => labelKey(label)));
  stepsLeft = renderStepLimit;
  return { text, root: parser.parse(text).topNode };
}

/** More than are defined, perhaps: code may look like this as well. */
const definedLabel = /\[((?:[^\\[\]]|\\.){1,999})\]:/g;

/** By which definitions are found: in any case of the letters, with any blanks. */
export function labelKey(label: string): string {
  return label.trim().replace(/\s+/g, ' ').toLowerCase().toUpperCase();
}

/** Nothing begins with other characters, but for web addresses. Blanks may break a line at its end. */
const plainText = /(?:[^\\`<*_[\]!&~$=^# ]+| +(?![ \n]))+/y;
const holdingAddress = new WeakMap<InlineContext, boolean>();

/** Half of Lezer's work is to find nothing in words. */
function passOverText(paragraph: InlineContext, _: number, position: number): number {
  const { text, offset, end } = paragraph;
  if (position === offset) {
    const cost = paragraphCost(text);
    if (cost > stepsLeft) return end;
    stepsLeft -= cost;
    holdingAddress.set(paragraph, mayHoldAddress.test(text));
  }
  if (holdingAddress.get(paragraph)) return -1;
  plainText.lastIndex = position - offset;
  return plainText.test(text) ? offset + plainText.lastIndex : -1;
}

const innermostBrackets = /\[([^\\`<[\]]*)\](?:\[([^\\[\]]*)\])?/y;
/** Where the brackets close that were passed over last. */
const closings = new WeakMap<InlineContext, number>();

/**
 * To @lezer/markdown 1.8 "[sic]" is a link, whether anything defines it or not, and then "[it [sic] said](address)" is none. Here
 * such brackets are text; this can go once Lezer looks up definitions.
 */
function passOverBrackets(paragraph: InlineContext, next: number, position: number): number {
  if (next === 93 /* ] */) return closings.get(paragraph) === position ? position + 1 : -1;
  if (next !== 91 /* [ */) return -1;
  innermostBrackets.lastIndex = position - paragraph.offset;
  const [, label, otherLabel] = innermostBrackets.exec(paragraph.text) ?? [];
  if (label === undefined || labels.has(labelKey(otherLabel || label))) return -1;
  const closing = position + label.length + 1;
  if (paragraph.char(closing + 1) === 40 /* ( */) return -1;
  closings.set(paragraph, closing);
  return position + 1;
}
