/*
 * Holds the entries of the "/" menu as plain data, built once when the module loads. An entry has
 * either a text with a caret offset, or an empty text and a mark or an action that takes its
 * place; "Body text" has an empty text and neither of the two. Small constants spread into the
 * entries supply the fields that a group shares. Where the caret belongs behind the text it is
 * computed, and elsewhere it is an offset counted by hand, which has to be counted again whenever
 * the text in front of it changes. The entries for callouts are made from the list of known kinds.
 */
import type { FileNeed } from '../../state/fileChooser';
import { knownCalloutKinds } from '../dialect/calloutKinds';

/** One thing that the "/" menu inserts. */
export interface SlashItem {
  /** Kept in the list of what was inserted last. */
  readonly id: string;
  /** No two items have the same. */
  readonly label: string;
  /**
   * Not a key: several items share an icon, such as "hash" for the six headings and the tag.
   */
  readonly icon: string;
  /**
   * Says nothing about how the text is placed, which is up to `block`: of the media items the
   * image stands on its own line and the file link doesn't. The list below keeps the items of a
   * group together, in the order of this union, so a new item belongs beside the others of its
   * group.
   */
  readonly group: 'blocks' | 'lists' | 'media' | 'embeds' | 'inline';
  /** Other words that find the item. */
  readonly keywords: readonly string[];
  /** What it gives, shown beside the label. */
  readonly detail: string;
  /** "{}" stands for the path of the chosen file in items that need one. */
  readonly text: string;
  /** Where the caret ends up in the text. */
  readonly caret: number;
  /** The text stands on lines of its own. */
  readonly block?: true;
  /** A file that is asked for first. */
  readonly needs?: FileNeed;
  /** What happens in place of inserting the text. */
  readonly action?: 'cover' | 'footnote' | 'blockId';
  /** Put around the selection, in place of inserting the text. */
  readonly mark?: '**' | '*' | '~~' | '`' | '==' | '$';
}

/** The item with the caret behind its text. */
function caretAtEnd(item: Omit<SlashItem, 'caret'>): SlashItem {
  // The length replaces counting by hand: "# " gives 2, and the divider's "---\n" gives 4, the
  // start of the line below it. In items that need a file the "{}" is counted as it stands, so
  // "![[{}]]" gives 7, and a path of another length moves the end of the text away from that
  // offset. Items whose caret belongs inside the text can't go through here; the code block sets 3
  // itself, to land right behind the opening backticks.
  return { ...item, caret: item.text.length };
}

/**
 * The kind "tip", for example, gives the id "callout.tip", the label "Tip callout" and the text ">
 * [!tip] ". Only the label gets a capital; the id, the keyword and the text take the kind as it is
 * written. A kind called "folded" would get the id of the fixed item for folded callouts, and ids
 * have to differ.
 */
function calloutSlashItem(kind: string): SlashItem {
  // `block` is declared further down, which works because this body first runs while `slashItems`
  // is built, after the constants. Building that list above them would throw a ReferenceError.
  return caretAtEnd({
    ...block,
    id: `callout.${kind}`,
    label: `${kind.charAt(0).toUpperCase()}${kind.slice(1)} callout`,
    icon: 'circle-alert',
    keywords: ['admonition', 'aside', kind],
    detail: `> [!${kind}]`,
    text: `> [!${kind}] `,
  });
}

/**
 * `as const` keeps the types as narrow as `SlashItem` wants them. Without it `group` would widen
 * to string and `block` to boolean, and the entries that spread this would no longer compile.
 */
const block = { group: 'blocks', block: true } as const;
const list = { group: 'lists', block: true } as const;
/**
 * Fences for tables, bases, charts and diagrams take these fields too, not just the "![[" embeds.
 */
const embed = { group: 'embeds', block: true } as const;
/**
 * Leaves out `block`, since these go into a line of running text. The media items have no such
 * constant because they differ in this.
 */
const inline = { group: 'inline' } as const;
/** For what a mark or an action inserts. */
const noText = { text: '', caret: 0 } as const;

/**
 * The size in the label counts the rows under the header, so "2×2" has four lines in all. The
 * caret offset 2 skips the "| " and lands in front of the first "Column"; that holds for all three
 * tables as long as they begin alike.
 */
const smallTable = '| Column | Column |\n| --- | --- |\n|  |  |\n|  |  |';
/**
 * The header, the line of dashes and the rows need the same number of cells, here three, so a
 * column is added to all five lines.
 */
const largeTable = '| Column | Column | Column |\n| --- | --- | --- |\n|  |  |  |\n|  |  |  |\n|  |  |  |';
/**
 * The colon marks the side that a column is aligned to: the first goes left, the second right.
 */
const alignedTable = '| Column | Column |\n| :--- | ---: |\n|  |  |';
/**
 * The item's caret is 19: ten characters for "<details>" with its line break and nine for
 * "<summary>", which puts it between the summary tags. The empty line leaves room for the body.
 */
const details = '<details>\n<summary></summary>\n\n</details>';
/**
 * The caret offset 11 is the length of "```mermaid" and its line break, so it lands in front of
 * "flowchart".
 */
const diagram = '```mermaid\nflowchart TD\n  A[Start] --> B[End]\n```';
/**
 * The lines stand at the left margin because a template literal keeps its indentation, and in YAML
 * that indentation is the nesting. `x` and `y` name keys of the rows under `values`, so a key is
 * renamed in both places. The caret offset 9 is the length of "```chart" and its line break, in
 * front of "type".
 */
const chart = `\`\`\`chart
type: bar
source:
  values:
    - { label: A, value: 3 }
    - { label: B, value: 5 }
x: label
y: [value]
\`\`\``;

/** Everything that the "/" menu inserts, in its order. */
// biome-ignore format: one item a line
export const slashItems: readonly SlashItem[] = [
  caretAtEnd({ ...block, id: 'h1', label: 'Heading 1', icon: 'hash', keywords: ['title', '#'], detail: '# ', text: '# ' }),
  caretAtEnd({ ...block, id: 'h2', label: 'Heading 2', icon: 'hash', keywords: ['section', '##'], detail: '## ', text: '## ' }),
  caretAtEnd({ ...block, id: 'h3', label: 'Heading 3', icon: 'hash', keywords: ['subsection', '###'], detail: '### ', text: '### ' }),
  caretAtEnd({ ...block, id: 'h4', label: 'Heading 4', icon: 'hash', keywords: ['####'], detail: '#### ', text: '#### ' }),
  caretAtEnd({ ...block, id: 'h5', label: 'Heading 5', icon: 'hash', keywords: ['#####'], detail: '##### ', text: '##### ' }),
  caretAtEnd({ ...block, id: 'h6', label: 'Heading 6', icon: 'hash', keywords: ['######'], detail: '###### ', text: '###### ' }),
  { ...block, id: 'body', label: 'Body text', icon: 'type', keywords: ['paragraph', 'prose'], detail: 'plain paragraph', ...noText },
  caretAtEnd({ ...block, id: 'quote', label: 'Quote', icon: 'quote', keywords: ['blockquote', '>'], detail: '> ', text: '> ' }),
  { ...block, id: 'code', label: 'Code block', icon: 'code', keywords: ['fence', '```', 'snippet'], detail: '``` fenced', text: '```\n\n```', caret: 3 },
  caretAtEnd({ ...block, id: 'divider', label: 'Divider', icon: 'minus', keywords: ['hr', 'rule', '---'], detail: '---', text: '---\n' }),
  { ...block, id: 'math', label: 'Math block', icon: 'sigma', keywords: ['latex', 'formula', '$$'], detail: '$$ … $$', text: '$$\n\n$$', caret: 3 },
  { ...block, id: 'table', label: 'Table 2×2', icon: 'table', keywords: ['grid', 'columns', 'pipes'], detail: 'two columns', text: smallTable, caret: 2 },
  { ...block, id: 'table3', label: 'Table 3×3', icon: 'table', keywords: ['grid', 'columns', 'pipes'], detail: 'three columns', text: largeTable, caret: 2 },
  { ...block, id: 'table.aligned', label: 'Table, aligned', icon: 'table', keywords: ['align', 'left', 'right', 'colon'], detail: ':--- / ---:', text: alignedTable, caret: 2 },
  { ...block, id: 'frontmatter', label: 'Properties block', icon: 'sliders-horizontal', keywords: ['frontmatter', 'yaml', 'metadata', '---'], detail: '--- … ---', text: '---\ntitle: \n---\n', caret: 11 },
  { ...block, id: 'details', label: 'Details / summary', icon: 'chevrons-up-down', keywords: ['disclosure', 'fold', 'html', 'collapse'], detail: '<details>', text: details, caret: 19 },
  { ...block, id: 'link.ref', label: 'Link definition', icon: 'link-2', keywords: ['reference', 'footer', 'url'], detail: '[id]: https://…', text: '[]: ', caret: 1 },
  ...knownCalloutKinds.map(calloutSlashItem),
  caretAtEnd({ ...block, id: 'callout.folded', label: 'Callout, folded', icon: 'chevron-right', keywords: ['admonition', 'collapse', 'fold'], detail: '> [!note]-', text: '> [!note]- ' }),

  caretAtEnd({ ...list, id: 'bullet', label: 'Bulleted list', icon: 'list', keywords: ['ul', 'item', '-'], detail: '- ', text: '- ' }),
  caretAtEnd({ ...list, id: 'numbered', label: 'Numbered list', icon: 'list', keywords: ['ol', 'ordered', '1.'], detail: '1. ', text: '1. ' }),
  caretAtEnd({ ...list, id: 'task', label: 'Task', icon: 'list-checks', keywords: ['todo', 'checkbox', '- [ ]'], detail: '- [ ] ', text: '- [ ] ' }),
  caretAtEnd({ ...list, id: 'task.done', label: 'Task, done', icon: 'square-check', keywords: ['todo', 'checkbox', 'complete', '- [x]'], detail: '- [x] ', text: '- [x] ' }),

  caretAtEnd({ group: 'media', block: true, id: 'image', label: 'Image…', icon: 'image', keywords: ['picture', 'photo', 'attach'], detail: '![[file]]', text: '![[{}]]', needs: 'image' }),
  caretAtEnd({ group: 'media', id: 'filelink', label: 'File link…', icon: 'paperclip', keywords: ['attachment', 'asset'], detail: '[[file]]', text: '[[{}]]', needs: 'path' }),
  { group: 'media', id: 'cover', label: 'Cover image…', icon: 'image', keywords: ['banner', 'hero'], detail: 'page cover', ...noText, action: 'cover' },

  { ...embed, id: 'embed', label: 'Note embed', icon: 'file-text', keywords: ['transclude', 'include', '!'], detail: '![[…]]', text: '![[]]', caret: 3 },
  { ...embed, id: 'embed.section', label: 'Section embed', icon: 'list-tree', keywords: ['heading', 'transclude'], detail: '![[note#heading]]', text: '![[#]]', caret: 3 },
  { ...embed, id: 'embed.block', label: 'Block embed', icon: 'link-2', keywords: ['anchor', 'transclude', '^'], detail: '![[note#^id]]', text: '![[#^]]', caret: 3 },
  caretAtEnd({ ...embed, id: 'embed.base', label: 'Base view…', icon: 'layout-grid', keywords: ['query', 'view', 'database'], detail: '![[view.base]]', text: '![[{}]]', needs: 'base' }),
  caretAtEnd({ ...embed, id: 'embed.sheet', label: 'Sheet embed…', icon: 'sheet', keywords: ['csv', 'spreadsheet'], detail: '![[sheet.csv]]', text: '![[{}]]', needs: 'sheet' }),
  { ...embed, id: 'fence.table', label: 'Table fence', icon: 'table', keywords: ['query', 'inline view'], detail: '```table', text: '```table\n\n```', caret: 9 },
  { ...embed, id: 'fence.base', label: 'Base fence', icon: 'layout-grid', keywords: ['query', 'inline view'], detail: '```base', text: '```base\n\n```', caret: 8 },
  { ...embed, id: 'fence.chart', label: 'Chart', icon: 'chart-line', keywords: ['graph', 'plot', 'bar', 'line', 'pie', 'data'], detail: '```chart', text: chart, caret: 9 },
  { ...embed, id: 'fence.diagram', label: 'Diagram', icon: 'network', keywords: ['mermaid', 'flowchart', 'sequence', 'gantt', 'erd'], detail: '```mermaid', text: diagram, caret: 11 },

  { ...inline, id: 'bold', label: 'Bold', icon: 'bold', keywords: ['strong', '**'], detail: '**…**', ...noText, mark: '**' },
  { ...inline, id: 'italic', label: 'Italic', icon: 'italic', keywords: ['emphasis', 'em', '*'], detail: '*…*', ...noText, mark: '*' },
  { ...inline, id: 'strike', label: 'Strikethrough', icon: 'strikethrough', keywords: ['delete', '~~'], detail: '~~…~~', ...noText, mark: '~~' },
  { ...inline, id: 'code.inline', label: 'Inline code', icon: 'code', keywords: ['monospace', 'backtick'], detail: '`…`', ...noText, mark: '`' },
  { ...inline, id: 'highlight', label: 'Highlight', icon: 'highlighter', keywords: ['mark', '=='], detail: '==…==', ...noText, mark: '==' },
  { ...inline, id: 'math.inline', label: 'Inline math', icon: 'sigma', keywords: ['latex', 'formula'], detail: '$…$', ...noText, mark: '$' },
  { ...inline, id: 'link', label: 'Wikilink', icon: 'link', keywords: ['reference', 'note'], detail: '[[…]]', text: '[[]]', caret: 2 },
  { ...inline, id: 'link.section', label: 'Link to a section', icon: 'list-tree', keywords: ['heading', 'anchor', 'wikilink'], detail: '[[note#heading]]', text: '[[#]]', caret: 2 },
  { ...inline, id: 'link.alias', label: 'Link with a label', icon: 'link', keywords: ['alias', 'pipe', 'wikilink'], detail: '[[note|label]]', text: '[[|]]', caret: 2 },
  { ...inline, id: 'link.md', label: 'Markdown link', icon: 'external-link', keywords: ['url', 'href', 'inline link'], detail: '[text](url)', text: '[]()', caret: 1 },
  { ...inline, id: 'image.md', label: 'Markdown image', icon: 'image', keywords: ['picture', 'alt', 'url'], detail: '![alt](path)', text: '![]()', caret: 2 },
  { ...inline, id: 'link.auto', label: 'Autolink', icon: 'globe', keywords: ['url', 'bare', 'angle'], detail: '<https://…>', text: '<>', caret: 1 },
  { ...inline, id: 'tag', label: 'Tag', icon: 'hash', keywords: ['label', '#'], detail: '#tag', text: '#', caret: 1 },
  { ...inline, id: 'footnote', label: 'Footnote', icon: 'corner-down-left', keywords: ['note', 'reference', '[^]'], detail: '[^1] + definition', ...noText, action: 'footnote' },
  { ...inline, id: 'blockid', label: 'Block id', icon: 'link-2', keywords: ['anchor', '^'], detail: '^abc123', ...noText, action: 'blockId' },
];
