import { isLinkDestination } from '../../../src/editor/dialect/linkDestination';
import { markdownNodeNames } from '../../../src/editor/dialect/nodeNames';
import { noteParser } from '../../../src/editor/dialect/noteParser';
import { headingLengthLimit } from '../../../src/shared/fileLimits';

type Node = ReturnType<typeof noteParser.parse>['topNode'];

/** What is written but not read: marks, pictures, addresses behind a label, and names of blocks. */
const unseen: ReadonlySet<string> = new Set([
  'Image',
  'HeaderMark',
  'EmphasisMark',
  'CodeMark',
  'StrikethroughMark',
  'LinkMark',
  'LinkLabel',
  'LinkTitle',
  'HTMLTag',
  'Comment',
  markdownNodeNames.embed,
  markdownNodeNames.highlightMark,
  markdownNodeNames.wikilinkMark,
  markdownNodeNames.mathMark,
  markdownNodeNames.blockId,
]);

/** Most headings are like this, and need no parsing. */
const plainHeading = /^#{1,6}[ \t]([^\\`*_[\]<&~=$^#\n]*)$/;

/** A heading as people read it, from its Markdown source with all its marks. */
export function headingText(source: string): string {
  const plain = source.length > headingLengthLimit ? source : plainHeading.exec(source)?.[1];
  if (plain !== undefined) return plain.replace(/\s+/g, ' ').trim();
  return readText(noteParser.parse(source).topNode, source).replace(/\s+/g, ' ').trim();
}

function readText(node: Node, source: string): string {
  if (unseen.has(node.name)) return '';
  if (node.name === 'Escape') return source.slice(node.from + 1, node.to);
  if (isLinkDestination(node)) return '';
  if (node.name === markdownNodeNames.wikilinkTarget && node.parent?.getChild(markdownNodeNames.wikilinkAlias))
    return '';
  let text = '';
  let position = node.from;
  for (let child = node.firstChild; child; child = child.nextSibling) {
    text += source.slice(position, child.from) + readText(child, source);
    position = child.to;
  }
  return text + source.slice(position, node.to);
}
