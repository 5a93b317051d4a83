/*
 * Decides how the blocks of a note look, from headings and callouts to fences and tables.
 * PreviewPass finds a look in blockLooks by the name of a node and calls it before it passes the
 * node's children, so that fenceEnd, tableEnd and the stack of callouts are set for whatever
 * stands within. A node may begin above the visible part: looks ask startsHere before they draw
 * what belongs to its beginning.
 */
import { Decoration } from '@codemirror/view';
import { lineText } from '../../shared/text/taskLine';
import { parseCalloutHeader } from '../dialect/calloutHeader';
import { markdownNodeNames } from '../dialect/nodeNames';
import { FoldChevron, FoldEllipsis } from '../fold/FoldControls';
import { isFolded } from '../fold/foldField';
import { blanksAfter } from '../text/lineRanges';
import { closingFenceLine, FenceTools } from './fenceTools';
import { lineClasses, markClasses } from './previewClasses';
import type { NodeLook, PassedNode, PreviewPass } from './previewPass';
import { showAs } from './readingLooks';

const meta = Decoration.mark({ class: markClasses.meta });
const ellipsis = Decoration.widget({ widget: new FoldEllipsis(), side: 1 });

/** Where a line can be folded: before the text of a heading, behind that of a callout. */
const foldSign = {
  heading: [false, true].map((folded) => Decoration.widget({ widget: new FoldChevron('heading', folded), side: -1 })),
  callout: [false, true].map((folded) => Decoration.widget({ widget: new FoldChevron('callout', folded), side: 1 })),
};

function addFoldSign(pass: PreviewPass, kind: 'heading' | 'callout', folded: boolean, at: number): void {
  const sign = foldSign[kind][Number(folded)];
  if (sign) pass.add(sign, at);
}

/**
 * The blank line between a heading and its text is low, so that both stand together. Of two, the first is one that somebody
 * is about to write on: it keeps its height, or all that follows would move with the first letter. The end of the text
 * counts as one.
 */
function joinToText(pass: PreviewPass, headingEnd: number): void {
  const { doc } = pass;
  const first = doc.lineAt(headingEnd).number + 1;
  const isBlank = (line: number) => line === doc.lines + 1 || (line <= doc.lines && !doc.line(line).text.trim());
  let count = 0;
  // One blank line before the text gives 1, and that line is low. Two give 2, and the first keeps
  // its height. Three or more stop at 3, and the first is low again.
  while (count < 3 && isBlank(first + count)) count += 1;
  // Below a heading on the last line, the end of the text alone makes count 1, though there is no
  // such line; doc.line would throw for it.
  if (first <= doc.lines && (count === 1 || count === 3)) pass.addClass(doc.line(first).from, 'orvu-heading-gap');
}

/** With the caret in the middle, "====" is no line under a heading yet: somebody is about to write highlighted words. */
function isEmptyHighlight({ state }: PreviewPass, { node }: PassedNode): boolean {
  const { main } = state.selection;
  const underline = node.lastChild;
  // An underline from 10 to 14 counts as one while the caret is at 12.
  return main.empty && underline?.from === main.head - 2 && underline.to === main.head + 2;
}

const heading =
  (lineClass: string): NodeLook =>
  (pass, node) => {
    const isSetext = node.name.startsWith('Setext');
    if (isSetext && isEmptyHighlight(pass, node)) return;
    // The parent of such a heading is the document, which has no parent itself. A heading in a
    // quote gets the class of its level, but no gap, label or fold sign.
    const isTopLevel = node.node.parent?.parent === null;
    // Must come before startsHere is asked: the walk also passes a heading that ends just above
    // the visible part, and the gap below it may be in view.
    if (isTopLevel) joinToText(pass, node.to);
    if (isSetext) pass.addClass(pass.lineAt(node.to).from, 'orvu-underline');
    if (!pass.startsHere(node)) return;
    const line = pass.lineAt(node.from);
    pass.addClass(line.from, lineClass);
    if (!isTopLevel) return;
    // Its name would begin with that of the fold sign.
    pass.add(Decoration.line({ attributes: { 'aria-label': lineText(line.text) } }), line.from);
    const folded = isFolded(pass.state, line.from);
    addFoldSign(pass, 'heading', folded, line.from);
    if (!folded) return;
    pass.addClass(line.from, 'orvu-heading-folded');
    pass.add(ellipsis, line.to);
  };

function enterBlockquote(pass: PreviewPass, node: PassedNode): void {
  const line = pass.lineAt(node.from);
  const text = line.text.slice(node.from - line.from);
  const header = parseCalloutHeader(text);
  const outer = pass.calloutAround(node.from);
  if (!header) {
    if (!outer) pass.addClasses(node, 'orvu-quote-line');
    return;
  }

  const nestedClass = outer ? `orvu-callout-in-${header.kind}` : null;
  pass.callouts.push({ end: node.to, nestedClass });
  for (const lineStart of pass.visibleLines(node)) {
    // On a third level the name of the second gives way to that of the innermost. The outermost
    // keeps its kind, since its nestedClass is null.
    if (outer?.nestedClass) pass.removeClass(lineStart, outer.nestedClass);
    pass.addClass(lineStart, nestedClass ? 'orvu-callout-d2' : 'orvu-callout-line');
    pass.addClass(lineStart, nestedClass ?? `orvu-callout-${header.kind}`);
  }
  const foot = pass.lineAt(node.to).from;
  if (pass.isVisible(foot)) pass.addClass(foot, nestedClass ? 'orvu-callout-foot-in' : 'orvu-callout-foot');
  if (!pass.startsHere(node)) return;

  pass.addClass(line.from, 'orvu-callout-head');
  if (header.foldable) {
    const folded = isFolded(pass.state, line.from);
    addFoldSign(pass, 'callout', folded, line.to);
    if (folded && foot > line.from) {
      pass.addClass(line.from, 'orvu-callout-folded');
      // When both callouts end on the same line, that line is folded away, and this head is the
      // last that is seen of the outer one.
      if (outer && pass.lineAt(outer.end).from === foot) pass.addClass(line.from, 'orvu-callout-foot');
    }
  }

  // In "> [!note] Soap" the mark begins 2 behind node.from. Both offsets count from there, since
  // text was cut at that place.
  const markFrom = node.from + text.indexOf('[!');
  const markTo = node.from + header.headerEnd;
  const titleFrom = blanksAfter(line, markTo);
  const hasTitle = line.text.slice(titleFrom - line.from).trim() !== '';
  // With a title, the mark and the blanks behind it vanish at rest. Without one nothing would be
  // left to read, so readers get the kind as a word, "note" as "Note", and writers keep the
  // source.
  if (hasTitle && !pass.isRevealed(line.from)) pass.hideAtRest({ from: markFrom, to: titleFrom });
  else if (pass.state.readOnly)
    showAs(pass, header.kind.charAt(0).toUpperCase() + header.kind.slice(1), markFrom, markTo);
  else pass.add(meta, markFrom, markTo);
}

function fence(pass: PreviewPass, node: PassedNode): void {
  // Set before the marks within are passed, as CodeMark tells a fence from code in a line by it.
  pass.fenceEnd = node.to;
  pass.addClasses(node, lineClasses.fence);
  const closing = closingFenceLine(pass.doc, node.node);
  if (closing !== null && pass.isVisible(closing)) pass.addClass(closing, 'orvu-fence-foot');
  if (!pass.startsHere(node)) return;
  const line = pass.lineAt(node.from);
  pass.addClass(line.from, 'orvu-fence-head');
  const info = node.node.getChild('CodeInfo');
  if (info) pass.hideAtRest(info);
  // The first word is the language: "ts wide" gives "ts", and a fence without info gives an empty
  // string.
  const [lang = ''] = info ? pass.doc.sliceString(info.from, info.to).split(/\s/, 1) : [];
  pass.add(Decoration.widget({ widget: new FenceTools(lang), side: 1 }), line.to);
}

/** Seen only while the properties are shown as text, or can't be hidden. */
function frontmatter(pass: PreviewPass, node: PassedNode): void {
  pass.addClasses(node, lineClasses.fence);
  if (pass.startsHere(node)) pass.addClass(node.from, 'orvu-fence-head');
  const foot = pass.lineAt(node.to).from;
  if (!pass.isVisible(foot)) return;
  pass.addClass(foot, 'orvu-fence-foot');
  pass.addClass(foot, 'orvu-frontmatter-foot');
}

function rule(pass: PreviewPass, node: PassedNode): void {
  if (!pass.startsHere(node)) return;
  const line = pass.lineAt(node.from);
  pass.addClass(line.from, 'orvu-hr-line');
  pass.hideAtRest(node);
}

/** Columns that are written with blanks stand below each other only in even letters. */
const evenLetters: NodeLook = (pass, node) => pass.addClasses(node, 'orvu-even-line');

function table(pass: PreviewPass, node: PassedNode): void {
  pass.tableEnd = node.to;
  evenLetters(pass, node);
}

const [h1, h2, h3, h4, h5, h6] = lineClasses.headings;

export const blockLooks: Readonly<Record<string, NodeLook>> = {
  ATXHeading1: heading(h1),
  ATXHeading2: heading(h2),
  ATXHeading3: heading(h3),
  ATXHeading4: heading(h4),
  ATXHeading5: heading(h5),
  ATXHeading6: heading(h6),
  SetextHeading1: heading(h1),
  SetextHeading2: heading(h2),
  Blockquote: enterBlockquote,
  FencedCode: fence,
  HorizontalRule: rule,
  Table: table,
  CodeBlock: evenLetters,
  [markdownNodeNames.frontmatter]: frontmatter,
};
