import type { BlockContext, InlineContext, Line, MarkdownConfig } from '@lezer/markdown';

/** What this adds to the tree of a note. */
export const footnoteNodes = { reference: 'FootnoteReference', definition: 'FootnoteDefinition' } as const;

/** "[^id]: " at the start of a line. All that is indented below it belongs to it too. */
export const footnoteLabel = /^\[\^([^\]\s]+)\]:(?:[ \t]+|$)/;

/** "[^id]" in a text. */
const footnoteReference = /\[\^[^\]\s]+\](?![([])/y;

export const footnoteGrammar: MarkdownConfig = {
  defineNodes: [footnoteNodes.reference, { name: footnoteNodes.definition, block: true, composite: goesOn }],
  parseBlock: [
    {
      name: footnoteNodes.definition,
      before: 'LinkReference',
      parse: parseDefinition,
      endLeaf: (_, line) => footnoteLabel.test(line.text),
    },
  ],
  parseInline: [{ name: footnoteNodes.reference, before: 'Link', parse: parseReference }],
};

function parseDefinition(cx: BlockContext, line: Line): boolean | null {
  const label = line.pos === 0 && footnoteLabel.exec(line.text)?.[0];
  if (!label) return false;
  cx.startComposite(footnoteNodes.definition, 0);
  line.moveBase(label.length);
  return null;
}

function goesOn(_: BlockContext, line: Line): boolean {
  if (line.next < 0) return true;
  if (line.indent < line.baseIndent + 4) return false;
  line.moveBaseColumn(line.baseIndent + 4);
  return true;
}

function parseReference(cx: InlineContext, next: number, start: number): number {
  if (next !== 91 /* [ */ || cx.char(start + 1) !== 94 /* ^ */) return -1;
  footnoteReference.lastIndex = start - cx.offset;
  const match = footnoteReference.exec(cx.text);
  return match ? cx.addElement(cx.elt(footnoteNodes.reference, start, start + match[0].length)) : -1;
}
