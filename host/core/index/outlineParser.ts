import type { InlineContext } from '@lezer/markdown';
import { noteParser } from '../../../src/editor/dialect/noteParser';

/** Signs without which a paragraph holds nothing for the index: no tag, no block name and no link. */
const worthReading = /[#^]|\[\[/;
/** Nothing begins with other signs, but for web addresses: these may hold what would look like a link. */
const plainRun = /[^\\`<*_[\]!&~$=^#]+/y;
const mayHoldAddress = /:\/\/|www\.|@|mailto:|xmpp:/;

/** What a note may cost to read, in steps: a crafted one would hold up everyone for minutes. */
const mostSteps = 1_000_000_000;
const mostNestedMarks = /^(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])[ \t])){200}/m;
let stepsLeft = 0;

/**
 * The grammar of notes, made eight times as fast by passing over what holds no tag, block name or link. Headings, lists
 * and everything else that makes the tree's outline are all there; bold text and the like are not.
 */
const outlineParser = noteParser.configure({
  parseInline: [{ name: 'PassOver', before: 'Escape', parse: passOver }],
  remove: ['Emphasis', 'Strikethrough', 'HardBreak', 'Entity'],
});

/** Null for a text that nobody wrote by hand and that would take too long. */
export function parseOutline(text: string): ReturnType<typeof noteParser.parse> | null {
  if (mostNestedMarks.test(text)) return null;
  stepsLeft = mostSteps;
  return outlineParser.parse(text);
}

const holdingAddress = new WeakMap<InlineContext, boolean>();

function passOver(paragraph: InlineContext, _next: number, position: number): number {
  const { text, offset, end } = paragraph;
  if (position === offset) {
    if (!worthReading.test(text) || isTooCostly(text)) return end;
    holdingAddress.set(paragraph, mayHoldAddress.test(text));
  }
  if (holdingAddress.get(paragraph)) return -1;
  plainRun.lastIndex = position - offset;
  return plainRun.test(text) ? offset + plainRun.lastIndex : -1;
}

/** The end of each of these is looked for up to the end of the paragraph. */
function isTooCostly(text: string): boolean {
  const openings = text.match(/\]\(|<[!?]/g)?.length ?? 0;
  stepsLeft -= openings * text.length;
  return stepsLeft < 0;
}
