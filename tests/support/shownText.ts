import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { foldField } from '../../src/editor/fold/foldField';
import { showsSource } from '../../src/editor/text/showsSource';

/** A stretch of a note and what the editor shows for it: the text itself, or an element. */
interface Piece {
  readonly from: number;
  readonly to: number;
  readonly shown: Text | HTMLElement;
}

/** All that an editor has drawn, read from the page. */
function piecesOf(view: EditorView, parent: HTMLElement = view.contentDOM): Piece[] {
  const children = [...parent.childNodes];
  return children.flatMap((shown, index) => {
    const from = view.posAtDOM(parent, index);
    if (shown instanceof Text) return { from, to: from + shown.length, shown };
    if (!(shown instanceof HTMLElement) || shown.matches('br, .cm-widgetBuffer')) return [];
    if (shown.contentEditable !== 'false' && !shown.matches('.cm-gap')) {
      const inner = piecesOf(view, shown);
      return inner.length > 0 ? inner : [{ from, to: from, shown }];
    }
    const next = view.posAtDOM(parent, index + 1);
    const hasLineEnd = parent === view.contentDOM && index < children.length - 1 && next > from;
    return { from, to: hasLineEnd ? next - 1 : next, shown };
  });
}

/** What is read by nobody but writers, who see it on the line that they write on. */
const unseen = new Set(['URL', 'LinkTitle', 'CodeInfo', 'HorizontalRule', 'WikilinkTarget', 'Frontmatter']);

function mayBeHidden(state: EditorState, { from, to }: Piece): boolean {
  const source = state.sliceDoc(from, to);
  if (/^\[![\w-]+\][+-]?\s*$/.test(source)) return true;
  if (state.field(foldField).hidden.some((fold) => fold.from <= from && fold.to >= to)) return true;
  return [...source].every((letter, index) => {
    let node = letter.trim() ? syntaxTree(state).resolveInner(from + index, 1) : null;
    while (node && !unseen.has(node.name)) node = node.parent;
    return !letter.trim() || node !== null;
  });
}

const marks = '.orvu-mk-rail, .orvu-mk-in, .orvu-li-mark, .cm-specialChar';
const drawings =
  'input, a, sup, .orvu-w-block, .orvu-w-in-text, .orvu-w-img, .orvu-embed, [data-tex], .orvu-w-component';

/** Whether an element stands for its source: a mark by its letters, a drawing by being one, nothing for what may be hidden. */
function standsFor(state: EditorState, piece: Piece, shown: HTMLElement): boolean {
  const source = state.sliceDoc(piece.from, piece.to).trim();
  const text = shown.querySelector('.orvu-li-mark-src')?.textContent ?? shown.textContent;
  if (shown.matches('.cm-specialChar')) return true;
  if (shown.matches(marks)) return text.trim() === source;
  return shown.matches(drawings) || (text === '' && mayBeHidden(state, piece));
}

/**
 * What is wrong with what an editor shows: letters that are missing or there twice, drawings that cover one another in
 * part, source that doesn't come back where the caret is. Nothing for a sound one.
 */
export function faultsOf(view: EditorView): string[] {
  const { state, visibleRanges } = view;
  const { head } = state.selection.main;
  const line = state.doc.lineAt(head);
  const faults: string[] = [];
  const tell = (fault: string, { from, to }: { from: number; to: number }) => {
    const source = JSON.stringify(state.sliceDoc(from, Math.min(to, from + 60)));
    faults.push(`${fault}: ${source} at ${from}, the caret at ${head}`);
  };
  const isSeen = ({ from, to }: Piece) => visibleRanges.some((range) => range.from < to && range.to > from);

  const drawn = piecesOf(view);
  const replaced = new Set<string>();
  for (const set of state.facet(EditorView.decorations)) {
    (typeof set === 'function' ? set(view) : set).between(0, state.doc.length, (from, to, { point }) => {
      if (!point || from === to) return;
      replaced.add(`${from}-${to}`);
      const isCut = drawn.some((piece) => piece.from < to && piece.to > from && (piece.from > from || piece.to < to));
      if (isCut) tell('drawn in part', { from, to });
    });
  }

  let end = 0;
  for (const piece of drawn) {
    const { from, to, shown } = piece;
    if (from !== end && state.sliceDoc(end, from) !== '\n') tell('missing or there twice', { from: end, to: from });
    end = to;
    if (from === to) continue;
    if (shown instanceof Text) {
      if (shown.data !== state.sliceDoc(from, to)) tell(`shown as ${JSON.stringify(shown.data)}`, piece);
      continue;
    }
    if (!isSeen(piece)) continue;
    if (!replaced.has(`${from}-${to}`)) tell('covered by a drawing of something else', piece);
    if (!standsFor(state, piece, shown)) tell(`shown as ${shown.outerHTML.slice(0, 120)}`, piece);
    const isOpen = shown.matches(marks) || !state.sliceDoc(from, to).trim();
    const isAtCaret = from <= head && to >= head;
    const isHiddenBeside = from >= line.from && to <= line.to && shown.textContent === '' && !shown.matches(drawings);
    if (showsSource(state) && !isOpen && (isAtCaret || isHiddenBeside))
      tell('still hidden where somebody writes', piece);
  }
  if (state.sliceDoc(end).trim()) tell('missing', { from: end, to: state.doc.length });
  return faults;
}
