import type { BlockContext, InlineContext, Line, MarkdownConfig } from '@lezer/markdown';

/** Quotes and lists within each other. CodeMirror goes through them by recursion, and far deeper it would run out of stack. */
const nestingLimit = 100;
/** Links in one paragraph. An item of a list is one of its own. */
const linkLimit = 1000;

/** Keeps Lezer from texts that would take it minutes: nobody writes such, but anybody can send them. */
export const OrvuParserLimits: MarkdownConfig = {
  parseBlock: [{ name: 'OrvuDeepText', before: 'Blockquote', parse: readDeepText }],
  parseInline: [
    { name: 'OrvuBlanks', before: 'HardBreak', parse: passOverBlanks },
    { name: 'OrvuManyLinks', before: 'LinkEnd', parse: passOverLinks },
  ],
};

function readDeepText(cx: BlockContext, line: Line): boolean {
  if (cx.depth < nestingLimit) return false;
  cx.addElement(cx.elt('Paragraph', cx.lineStart + line.pos, cx.lineStart + line.text.length));
  cx.nextLine();
  return true;
}

/** From each blank, @lezer/markdown 1.8 looks through all that follow, in search of a line's end. */
function passOverBlanks(cx: InlineContext, next: number, start: number): number {
  if (next !== 32 || cx.char(start + 1) !== 32) return -1;
  let end = start + 2;
  while (cx.char(end) === 32) end += 1;
  return cx.char(end) === 10 ? -1 : end;
}

const bracketCounts = new WeakMap<InlineContext, number>();

/** At each "]", @lezer/markdown 1.8 goes through all that the paragraph holds before it, and may look for an address to its end. */
function passOverLinks(cx: InlineContext, next: number, start: number): number {
  if (next !== 93) return -1;
  const count = (bracketCounts.get(cx) ?? 0) + 1;
  bracketCounts.set(cx, count);
  return count > linkLimit ? start + 1 : -1;
}
