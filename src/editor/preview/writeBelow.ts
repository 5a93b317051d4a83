import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { isFolded } from '../fold/foldField';
import { writtenLine } from '../text/writtenLine';

const heading = /^(?:ATX|Setext)Heading/;
const ofItems = new Set(['BulletList', 'OrderedList', 'Blockquote']);
const drawn = new Set<string>([markdownNodeNames.embed, markdownNodeNames.blockMath, 'Image', 'URL', 'Autolink']);

/** The block of a text that ends at a position. Null while it isn't read so far. */
function lastBlock(state: EditorState, end: number): SyntaxNode | null {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(end, -1);
  while (node?.parent?.parent) node = node.parent;
  return node?.parent ? node : null;
}

/** Whether a paragraph ends with something that is drawn in place of its lines. */
function endsWithDrawing({ doc }: EditorState, { from, to, lastChild }: SyntaxNode): boolean {
  if (doc.sliceString(from, from + 6) === '<orvu-') return true;
  return lastChild?.to === to && lastChild.from === doc.lineAt(lastChild.from).from && drawn.has(lastChild.name);
}

/** Line ends that are missing between the last words and a line to write on. */
function missingLineEnds(state: EditorState): number {
  const { doc } = state;
  let last = doc.line(doc.lines);
  while (last.number > 1 && last.text.trim() === '') last = doc.line(last.number - 1);
  const below = doc.lines - last.number;
  const block = lastBlock(state, writtenLine(doc, last).to);
  if (!block || below > 1 || heading.test(block.name)) return 0;
  const isText =
    block.name === 'Paragraph'
      ? !endsWithDrawing(state, block)
      : below === 0 && ofItems.has(block.name) && !isFolded(state, doc.lineAt(block.from).from);
  return isText ? 0 : 2 - below;
}

/**
 * A press below the text goes on writing there. Behind a table, a picture or a finished list that takes a line of its own,
 * or the words would become part of these.
 */
export const writeBelow = EditorView.domEventHandlers({
  click({ target, clientY }, view) {
    const { state, contentDOM, documentTop, scaleY } = view;
    const end = state.doc.length;
    const bottom = documentTop + view.lineBlockAt(end).bottom * scaleY;
    if (state.readOnly || target !== contentDOM || clientY <= bottom) return false;
    const insert = '\n'.repeat(missingLineEnds(state));
    if (insert) view.dispatch({ changes: { from: end, insert }, userEvent: 'input' });
    view.dispatch({ selection: { anchor: view.state.doc.length }, scrollIntoView: true, userEvent: 'select.pointer' });
    return false;
  },
});
