import type { BlockContext, Element, Line, MarkdownConfig } from '@lezer/markdown';
import { markdownNodeNames, nodeStyles } from './nodeNames';

/**
 * The properties of a note: YAML between two lines "---", the first of which begins the document. Without a second one
 * the block runs to the end, as it does while someone is still writing it. The dialect imports nothing of the page, so it
 * tests the two lines itself; `frontmatterBounds.test.ts` holds it to the bounds that everyone else uses.
 */
export const OrvuFrontmatter: MarkdownConfig = {
  defineNodes: nodeStyles.frontmatter,
  parseBlock: [{ name: 'OrvuFrontmatter', before: 'HorizontalRule', parse: parseFrontmatter }],
  wrap: (parse, _input, [first]) => {
    if (first && first.offset !== 0) forgetFirstBlock(first);
    return parse;
  },
};

/**
 * Lezer takes blocks over from its last tree wherever they have moved. A rule "---" that comes to stand at the very
 * start, because the lines above it are gone, must be read anew: it opens the properties now.
 */
function forgetFirstBlock(fragment: { from: number }): void {
  fragment.from = Math.max(fragment.from, 1);
}

function parseFrontmatter(cx: BlockContext, line: Line): boolean {
  if (cx.lineStart !== 0 || !/^\uFEFF?---\r?$/.test(line.text)) return false;
  const children = [cx.elt(markdownNodeNames.frontmatterMark, 0, line.text.length)];
  const yamlFrom = line.text.length + 1;
  let closing: Element | null = null;
  while (!closing && cx.nextLine()) {
    if (isClosingLine(line.text)) {
      closing = cx.elt(markdownNodeNames.frontmatterMark, cx.lineStart, cx.lineStart + line.text.length);
    }
  }
  const yamlTo = closing ? closing.from - 1 : cx.lineStart;
  if (yamlTo > yamlFrom) children.push(cx.elt(markdownNodeNames.frontmatterYaml, yamlFrom, yamlTo));
  if (closing) children.push(closing);
  cx.addElement(cx.elt(markdownNodeNames.frontmatter, 0, closing?.to ?? cx.lineStart, children));
  if (closing) cx.nextLine();
  return true;
}

function isClosingLine(text: string): boolean {
  return text.startsWith('---') && /^[ \t\r]*$/.test(text.slice(3));
}
