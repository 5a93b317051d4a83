/*
 * Decides how links, list items, tags and the marks around words look. PreviewPass calls these
 * looks by the name of a node, parents before children, so that link can tell linkMark through
 * plainMarksEnd which brackets to leave alone. Most looks add their decorations at once, while
 * marks are gathered in pass.marks and drawn by finish. Much depends on whether the line is
 * revealed and whether the state is read-only.
 */
import { Decoration } from '@codemirror/view';
import { stripFragment } from '../../shared/text/linkText';
import { taskLinkTarget } from '../../shared/text/taskLine';
import { linkDestination } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import { blanksAfter, isBlankBetween, type TextRange } from '../text/lineRanges';
import { cachedListGlyphDecoration } from './decorationCache';
import { footnoteIndex, footnoteKey, footnoteReference, parseFootnoteDefinition } from './footnotes';
import { definedAddress } from './linkDefinitions';
import { bulletGlyph, listDepth } from './listGlyphs';
import { FootnoteRef, type MarkSide } from './markWidgets';
import { markClasses } from './previewClasses';
import type { NodeLook, PassedNode, PreviewPass } from './previewPass';
import { hideMarkup, showEntity } from './readingLooks';

const meta = Decoration.mark({ class: markClasses.meta });
const footnoteLabel = Decoration.mark({ class: `${markClasses.meta} orvu-fn-label` });
const destination = Decoration.mark({ class: 'orvu-link-destination' });
const highlight = Decoration.mark({ class: 'orvu-highlight' });
/** The outer element has no width and keeps the place in the line. Of two marks, the one that includes its start is outside. */
const taskBox = [
  Decoration.mark({ class: 'orvu-li-box', inclusiveStart: true }),
  Decoration.mark({ class: 'orvu-li-box-text' }),
];
const plainBrackets = Decoration.mark({ class: 'orvu-plain-brackets' });
/** A press follows the link, and sets no caret in it. */
const followedClass = 'orvu-link-followed';
const unresolvedClass = 'orvu-link-unresolved';
const unresolved = Decoration.mark({ class: unresolvedClass });

/** "[^id]: text". False for a node that begins no such line. */
function showDefinition(pass: PreviewPass, node: PassedNode): boolean {
  const line = pass.lineAt(node.from);
  const definition = node.from === line.from ? parseFootnoteDefinition(line.text) : null;
  if (!definition) return false;
  pass.addClass(line.from, 'orvu-fn-def');
  pass.add(footnoteLabel, line.from, line.from + definition.labelLength);
  return true;
}

function showReference(pass: PreviewPass, node: PassedNode, id: string): void {
  if (showDefinition(pass, node) || pass.isRevealed(node.from)) return;
  const definition = footnoteIndex(pass.doc).get(footnoteKey(id))?.text ?? null;
  pass.add(Decoration.replace({ widget: new FootnoteRef(id, definition) }), node.from, node.to);
}

function link(pass: PreviewPass, node: PassedNode): void {
  if (!pass.startsHere(node)) return;
  const syntax = node.node;
  const url = linkDestination(syntax);
  // Has to be set before the children are passed, so that linkMark leaves the brackets of "[word]"
  // as text.
  if (!url) pass.plainMarksEnd = node.to;
  const id = pass.doc.sliceString(node.from, node.from + 2) === '[^' ? footnoteReference(pass.textOf(node)) : null;
  if (id !== null) showReference(pass, node, id);
  else if (!url && definedAddress(pass.doc, pass.textOf(node)) === null) pass.add(plainBrackets, node.from, node.to);
  else if (url && node.name === 'Link') {
    // In [soap](a.md "Bar") this spans the address and the title. The parentheses are marks of
    // their own, which linkMark takes.
    hideAddress(pass, node, url.from, (syntax.getChild('LinkTitle') ?? url).to);
    const [opening, closing] = syntax.getChildren('LinkMark');
    if (opening && closing)
      markLink(pass, { from: opening.to, to: closing.from }, pass.state.readOnly ? followedClass : '');
  }
}

/**
 * What is read of a link, for whoever moves by keys or hears the page. A text that is written on has one tab stop. All in
 * one mark: of two over the same words, now one and now the other would be drawn outside.
 */
function markLink(pass: PreviewPass, { from, to }: TextRange, names: string): void {
  const attributes = { role: 'link', ...(pass.state.readOnly && { tabindex: '0' }) };
  // CodeMirror throws for a mark over an empty range, which "[](a.md)" would give.
  if (to > from) pass.add(Decoration.mark({ attributes, class: names }), from, to);
}

/** Where a link leads whose words say something else. The marks between both take no room, so its ink tells them apart. */
function hideDestination(pass: PreviewPass, range: TextRange): void {
  // One of the two takes effect: hideAtRest does nothing on a revealed line, and there the address
  // gets its class instead.
  pass.hideAtRest(range);
  if (pass.isRevealed(range.from)) pass.add(destination, range.from, range.to);
}

function hideAddress(pass: PreviewPass, node: PassedNode, from: number, to: number): void {
  // In "[](a.md)" the address is all there is to read, so it stays.
  const isEmpty = pass.doc.sliceString(node.from + 1, node.from + 2) === ']';
  // An address whose title ends on a later line stays as well, so that the hidden range crosses no
  // line break.
  if (!isEmpty && to <= pass.lineAt(from).to) hideDestination(pass, { from, to });
}

function wikilinkTarget(pass: PreviewPass, node: PassedNode): void {
  if (!pass.startsHere(node)) return;
  const { parent } = node.node;
  const alias = parent?.name === markdownNodeNames.wikilink ? parent.getChild(markdownNodeNames.wikilinkAlias) : null;
  const target = pass.textOf(node);
  let shown: TextRange = node;
  if (alias) {
    hideDestination(pass, node);
    // In "[[soap|Bar]]" the alias is the link at rest, and the target is on a revealed line.
    if (!pass.isRevealed(node.from)) shown = alias;
  } else if (taskLinkTarget(pass.lineAt(node.from).text) !== null) {
    // For "work/soap#a/b" the file is "work/soap" and the name starts 5 behind node.from; the
    // slash after "#" doesn't count. Without a folder lastIndexOf gives -1, the name starts at
    // node.from, and the empty range hides nothing.
    const [file = ''] = target.split('#', 1);
    const nameFrom = node.from + file.lastIndexOf('/') + 1;
    pass.hideAtRest({ from: node.from, to: nameFrom });
    if (!pass.isRevealed(node.from)) shown = { from: nameFrom, to: node.to };
  }
  const isKnown = stripFragment(target) === '' || pass.isBeingWritten(node) || pass.resolves(target);
  if (parent?.name === markdownNodeNames.wikilink)
    markLink(pass, shown, isKnown ? followedClass : `${followedClass} ${unresolvedClass}`);
  else if (!isKnown && shown.to > shown.from) pass.add(unresolved, shown.from, shown.to);
}

/** "[ ]", where no check box is drawn in its place. It hangs before the text, too. */
function showTaskBox(pass: PreviewPass, { from, to }: TextRange): void {
  const text = pass.textAfter(to);
  for (const decoration of taskBox) pass.add(decoration, from, to);
  pass.hideBlanks(to, text);
  // The caret passes the box and its blanks in one step: with "[ ]" from 2 to 5 and one blank
  // behind it, the range is 2 to 6.
  pass.makeAtomic({ from, to: text });
}

function enterListItem(pass: PreviewPass, node: PassedNode): void {
  const item = node.node;
  const mark = item.firstChild;
  if (mark?.name !== 'ListMark') return;
  const depth = listDepth(item);
  const text = mark.nextSibling;
  const isTask = text?.name === 'Task';
  // The lines of a first paragraph or task look like the item. If anything else follows the mark,
  // such as a fence, only the line of the mark does.
  const end = text && (isTask || text.name === 'Paragraph') ? text.to : mark.to;
  const line = pass.lineAt(mark.from);
  const indent = (range: TextRange, name: string) => {
    for (const lineStart of pass.visibleLines(range)) {
      pass.addClass(lineStart, name);
      pass.addClass(lineStart, `orvu-li-d${depth}`);
      // The blanks of the first line are covered by the glyph below. On the other lines they are
      // hidden even where the source is revealed, since hideBlanks doesn't ask for that.
      if (lineStart !== line.from) pass.hideBlanks(lineStart, blanksAfter(pass.lineAt(lineStart), lineStart));
    }
  };
  indent({ from: line.from, to: end }, 'orvu-li');
  for (const paragraph of item.getChildren('Paragraph')) if (paragraph.from > end) indent(paragraph, 'orvu-li-more');
  if (!pass.startsHere(mark)) return;
  const box = isTask ? text.firstChild : null;
  if (box) showTaskBox(pass, box);
  const label = pass.textOf(mark);
  const glyph = isTask ? '' : bulletGlyph(depth, item.parent?.name === 'OrderedList', label);
  // Blanks before the mark are replaced with it: in "  - a" the glyph covers 0 to 4. In "> - a" it
  // starts at 2 and leaves the quote mark alone.
  const from = isBlankBetween(pass.doc, line.from, mark.from) ? line.from : mark.from;
  // Between the two marks nobody writes.
  if (box) pass.makeAtomic({ from, to: pass.textAfter(box.to) });
  pass.addAtom(cachedListGlyphDecoration(glyph, label), from, pass.textAfter(mark.to));
}

/** Looks that only readers see: whoever writes needs the source. */
const whenRead =
  (look: NodeLook): NodeLook =>
  (pass, node) => {
    if (pass.state.readOnly) look(pass, node);
  };

export const inlineLooks: Readonly<Record<string, NodeLook>> = {
  Link: link,
  Image: link,
  LinkReference(pass, node) {
    pass.plainMarksEnd = node.to;
  },
  ListItem: enterListItem,
  [markdownNodeNames.wikilinkTarget]: wikilinkTarget,
  Escape(pass, { from }) {
    // Of "\*" just the backslash goes, as the character behind it is text.
    if (pass.state.readOnly) pass.hideAtRest({ from, to: from + 1 });
    else pass.add(meta, from, from + 1);
  },
  HTMLTag(pass, node) {
    if (pass.state.readOnly) hideMarkup(pass, node);
    else pass.add(meta, node.from, node.to);
  },
  Entity: whenRead(showEntity),
  Comment: whenRead(hideMarkup),
  CommentBlock: whenRead(hideMarkup),
  HTMLBlock: whenRead(hideMarkup),
  // Around all of it: bold words inside make several pieces of the text.
  [markdownNodeNames.highlight]: (pass, node) => pass.add(highlight, node.from, node.to),
};

function railMark(pass: PreviewPass, { from, to }: PassedNode): void {
  // With opensText, finish covers the blanks behind the mark, too: "# Soap" is replaced from 0 to
  // 2.
  pass.marks.add({ from, glyphTo: to, rail: true, side: 'open', opensText: true });
}

function addInlineMark(pass: PreviewPass, { from, to }: TextRange, side: MarkSide, opensText = false): void {
  pass.marks.add({ from, glyphTo: to, rail: false, side, opensText });
}

const closingMark: NodeLook = (pass, node) => addInlineMark(pass, node, 'close');

/**
 * In "**a**" the construct starts at 0, and so does the mark that opens it; the one at 3 closes.
 * The pass moves constructStart for nodes that are no marks, before it comes to the marks in them.
 */
const inlineMark: NodeLook = (pass, node) =>
  addInlineMark(pass, node, node.from === pass.constructStart ? 'open' : 'close');

const linkMark: NodeLook = (pass, node) => {
  if (node.from >= pass.plainMarksEnd) inlineMark(pass, node);
};

function headerMark(pass: PreviewPass, node: PassedNode): void {
  const { from } = node;
  // In "> # Soap" the quote mark stands before "#", which then becomes an inline mark and takes
  // its blanks along, since it starts the heading. The closing "##" of "# Soap ##" takes none. A
  // "===" that opens its line gets no mark and stays text.
  const opensLine = /^\uFEFF?[ \t]*$/.test(pass.doc.sliceString(pass.lineAt(from).from, from));
  if (!opensLine) addInlineMark(pass, node, 'close', from === pass.constructStart);
  else if (pass.doc.sliceString(from, from + 1) === '#') railMark(pass, node);
}

export const markLooks: Readonly<Record<string, NodeLook>> = {
  HeaderMark: headerMark,
  QuoteMark: railMark,
  // Fences and code in a line share this name. The marks of a fence end at fenceEnd or before it,
  // those of later code beyond it.
  CodeMark: (pass, node) => (node.to <= pass.fenceEnd ? railMark : inlineMark)(pass, node),
  LinkMark: linkMark,
  EmphasisMark: inlineMark,
  StrikethroughMark: inlineMark,
  [markdownNodeNames.highlightMark]: inlineMark,
  [markdownNodeNames.wikilinkMark]: inlineMark,
  [markdownNodeNames.blockId]: closingMark,
};
