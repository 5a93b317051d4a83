import type { InlineContext } from '@lezer/markdown';
import { noteParser } from '../../../src/editor/dialect/noteParser';
import { outlineStepLimit } from '../../../src/shared/fileLimits';

/** Characters without which a paragraph holds nothing for the index: no tag, no block name and no link. */
const worthReading = /[#^]|\[\[/;
/** Nothing begins with other characters, but for web addresses: these may hold what would look like a link. */
const plainRun = /[^\\`<*_[\]!&~$=^#]+/y;
export const mayHoldAddress = /:\/\/|www\.|@|mailto:|xmpp:/;

const tooManyMarks = /^(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])[ \t])){200}/m;
let stepsLeft = 0;

/**
 * The Lezer parser of notes, made eight times as fast by passing over what holds no tag, block name or link. Headings, lists
 * and everything else that makes the tree's outline are all there; bold text and the like are not.
 */
const outlineParser = noteParser.configure({
  parseInline: [{ name: 'PassOver', before: 'Escape', parse: passOver }],
  remove: ['Emphasis', 'Strikethrough', 'HardBreak', 'Entity'],
});

export interface Outline {
  /** Null for lists and quotes that are nested without end. */
  readonly tree: ReturnType<typeof noteParser.parse> | null;
  /** Negative when paragraphs were passed over, since they would have cost too much. */
  readonly stepsLeft: number;
}

/** `steps` is what the paragraphs may cost. */
export function parseOutline(text: string, steps = outlineStepLimit): Outline {
  if (tooManyMarks.test(text)) return { tree: null, stepsLeft: steps };
  stepsLeft = steps;
  const tree = outlineParser.parse(text);
  return { tree, stepsLeft };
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

/** Each "]" is held against all brackets before it, and the end of the others is looked for up to the text's end. */
function isTooCostly(text: string): boolean {
  const brackets = text.match(/\]/g)?.length ?? 0;
  const openings = text.match(/\]\(|<[!?]/g)?.length ?? 0;
  stepsLeft -= brackets * brackets + openings * text.length;
  return stepsLeft < 0;
}
