import { deleteMarkupBackward, insertNewlineContinueMarkupCommand } from '@codemirror/lang-markdown';
import { syntaxTree } from '@codemirror/language';
import { ChangeSet, type EditorState, type Line, type Transaction, type TransactionSpec } from '@codemirror/state';
import type { EditorView, KeyBinding } from '@codemirror/view';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import type { SyntaxNode } from '../dialect/noteParser';
import { blanksAfter } from '../text/lineRanges';
import { writtenLine } from '../text/writtenLine';
import { openingMarks } from './openingMarks';

/** Where a single caret stands. */
interface Caret {
  readonly head: number;
  readonly line: Line;
  readonly marks: readonly SyntaxNode[];
  /** Where the text of the line begins. */
  readonly start: number;
  /** Where it ends. */
  readonly end: number;
}

function caretIn(state: EditorState): Caret | null {
  const { main, ranges } = state.selection;
  if (state.readOnly || !main.empty || ranges.length > 1) return null;
  const line = state.doc.lineAt(main.head);
  const { marks, end: start } = openingMarks(state, line);
  return { head: main.head, line, marks, start, end: writtenLine(state.doc, line).to };
}

const goOn = insertNewlineContinueMarkupCommand({ nonTightLists: false });

/** An item without text. */
const emptyItem = /^[\s>]*(?:[-*+]|\d+[.)])(?:\s+\[[ xX]\])?\s*$/;
const onlyQuoteMarks = /^[\s>]*$/;

/**
 * Goes on with a list or quote. On an item without text it ends the list, and leaves a line free: what is written then
 * would belong to the last item.
 */
function enter(view: EditorView): boolean {
  const { state } = view;
  const caret = caretIn(state);
  if (caret && isHeadingStart(caret)) return lineAbove(view, caret);
  const wasEmptyItem = caret !== null && emptyItem.test(caret.line.text);
  const dispatch = (tr: Transaction) => view.dispatch(wasEmptyItem ? afterList(tr) : tr);
  return goOn({ state, dispatch });
}

function afterList(tr: Transaction): Transaction {
  const { newDoc, newSelection } = tr;
  const line = newDoc.lineAt(newSelection.main.head);
  if (line.number === 1 || !onlyQuoteMarks.test(line.text)) return tr;
  if (onlyQuoteMarks.test(newDoc.line(line.number - 1).text)) return tr;
  const quoteMarks = line.text.trimEnd();
  const free = ChangeSet.of({ from: line.from, insert: `${quoteMarks}\n` }, newDoc.length);
  return tr.startState.update({
    changes: tr.changes.compose(free),
    selection: newSelection.map(free, 1),
    scrollIntoView: true,
    userEvent: 'input',
  });
}

const isHeadingStart = ({ head, marks, start, end }: Caret) =>
  head === start && end > start && marks.at(-1)?.name === 'HeaderMark';

/** Makes room above a heading, which stays one. */
function lineAbove(view: EditorView, { line, marks }: Caret): boolean {
  const from = marks.at(-1)?.from ?? line.from;
  const quoteMarks = line.text.slice(0, from - line.from);
  view.dispatch({ changes: { from, insert: `\n${quoteMarks}` }, scrollIntoView: true, userEvent: 'input' });
  return true;
}

/** What Backspace takes away before the text of a line: its innermost mark, or the line's end where it has none of its own. */
function markRemoval(state: EditorState, caret: Caret): TransactionSpec | null {
  const { head, line, marks, start, end } = caret;
  const callout = parseNestedCalloutHeader(line.text);
  if (callout && end > head && head === blanksAfter(line, line.from + callout.header.headerEnd)) {
    return { changes: { from: line.from + line.text.indexOf('[!', callout.at), to: head } };
  }
  if (head !== (marks.length > 0 ? start : blanksAfter(line, line.from))) return null;

  const mark = marks.at(-1);
  if (mark?.name === 'HeaderMark') return { changes: { from: mark.from, to: head } };
  if (mark?.name === 'ListMark' || mark?.name === 'TaskMarker') return itemRemoval(caret);

  const above = line.number > 1 ? state.doc.line(line.number - 1) : null;
  if (!above || end <= head) return null;
  if (goesOnFromAbove(state, caret)) return { changes: { from: writtenLine(state.doc, above).to, to: head } };
  const isBelowRule = head === line.from && syntaxTree(state).resolveInner(above.from, 1).name === 'HorizontalRule';
  return isBelowRule ? { changes: { from: above.from, to: head } } : null;
}

/** The text of an item becomes more text of the one above. */
function itemRemoval({ head, line, marks, end }: Caret): TransactionSpec {
  const mark = marks.findLast(({ name }) => name === 'ListMark');
  const from = mark?.from ?? head;
  if (end <= head) {
    const quoteMarks = marks.findLast(({ name }) => name === 'QuoteMark');
    return { changes: { from: quoteMarks ? Math.min(quoteMarks.to + 1, from) : line.from, to: head } };
  }
  const isFirst = !mark?.parent?.prevSibling;
  return { changes: { from, to: head, insert: isFirst || !mark ? '' : ' '.repeat(mark.to - mark.from + 1) } };
}

/** Whether a line is the second or a later one of its paragraph: without its marks it would look no different. */
function goesOnFromAbove(state: EditorState, { head, line }: Caret): boolean {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(head, 1);
  while (node && node.name !== 'Paragraph' && node.name !== 'Task') node = node.parent;
  return head > line.from && node !== null && node.from < line.from;
}

function backspace(view: EditorView): boolean {
  const { state } = view;
  const caret = caretIn(state);
  const removal = caret && markRemoval(state, caret);
  if (!removal) return deleteMarkupBackward(view);
  view.dispatch({ ...removal, scrollIntoView: true, userEvent: 'delete.backward' });
  return true;
}

/** Enter and Backspace at the marks that open a line. */
export const markdownKeys: readonly KeyBinding[] = [
  { key: 'Enter', run: enter },
  { key: 'Backspace', run: backspace },
];
