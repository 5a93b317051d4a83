import { Tag, tags } from '@lezer/highlight';
import type { NodeSpec } from '@lezer/markdown';

/** What a highlight is coloured by; the standard tags have nothing for it. */
export const highlightTag = Tag.define('highlight');

/** The nodes that the dialect adds to the Markdown tree. */
export const markdownNodeNames = {
  wikilink: 'Wikilink',
  embed: 'Embed',
  wikilinkMark: 'WikilinkMark',
  wikilinkTarget: 'WikilinkTarget',
  wikilinkAlias: 'WikilinkAlias',
  tag: 'Tag',
  tagMark: 'TagMark',
  highlight: 'Highlight',
  highlightMark: 'HighlightMark',
  blockId: 'BlockId',
  inlineMath: 'InlineMath',
  blockMath: 'BlockMath',
  mathMark: 'MathMark',
  frontmatter: 'Frontmatter',
  frontmatterMark: 'FrontmatterMark',
  frontmatterYaml: 'FrontmatterYaml',
} as const;

const node = markdownNodeNames;

/** What each parser rule adds to the tree, and how it is coloured. */
export const nodeStyles = {
  frontmatter: [
    { name: node.frontmatter, block: true },
    { name: node.frontmatterMark, style: tags.processingInstruction },
    { name: node.frontmatterYaml, style: tags.meta },
  ],
  wikilinks: [
    { name: node.wikilink, style: tags.link },
    { name: node.embed, style: tags.link },
    { name: node.wikilinkMark, style: tags.processingInstruction },
    { name: node.wikilinkTarget, style: tags.link },
    { name: node.wikilinkAlias, style: tags.link },
  ],
  tags: [
    { name: node.tag, style: tags.tagName },
    { name: node.tagMark, style: tags.processingInstruction },
  ],
  // The colour goes on through bold text and links inside the highlight.
  highlights: [
    { name: node.highlight, style: { [`${node.highlight}/...`]: highlightTag } },
    { name: node.highlightMark, style: tags.processingInstruction },
  ],
  blockIds: [{ name: node.blockId, style: tags.meta }],
  math: [
    { name: node.inlineMath, style: tags.special(tags.content) },
    { name: node.blockMath, style: tags.special(tags.content) },
    { name: node.mathMark, style: tags.processingInstruction },
  ],
} satisfies Record<string, NodeSpec[]>;
