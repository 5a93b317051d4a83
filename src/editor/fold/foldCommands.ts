import { ensureSyntaxTree, syntaxTree } from '@codemirror/language';
import { EditorSelection, type EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import type { SyntaxNode } from '../dialect/noteParser';
import { foldField, foldToggle, isFolded } from './foldField';
import { calloutAt, foldTarget, headingSection, topHeadings } from './foldTargets';

export type FoldKind = 'heading' | 'callout';

/** The longest that a fold waits for the rest of the text to be parsed. */
const parseBudgetMs = 100;

/** The state with the whole text parsed, as far as that takes no longer than a moment. */
export function parseToEnd({ state }: EditorView): EditorState {
  ensureSyntaxTree(state, state.doc.length, parseBudgetMs);
  // A state takes what has been parsed over from the one before.
  return state.update({}).state;
}

/** Takes carets that stand in hidden text to the end of the line that stays. */
function caretOutOfFold(view: EditorView): void {
  const { doc, selection } = view.state;
  const hidden = view.state.field(foldField, false)?.hidden ?? [];
  const foldOver = (position: number) => hidden.find(({ from, to }) => position >= from && position <= to);
  const ranges = selection.ranges.map((range) => {
    const fold = foldOver(range.head) ?? foldOver(range.anchor);
    return fold ? EditorSelection.cursor(doc.lineAt(fold.head).to) : range;
  });
  if (ranges.every((range, index) => range === selection.ranges[index])) return;
  view.dispatch({ selection: EditorSelection.create(ranges, selection.mainIndex) });
}

function toggle(view: EditorView, heads: readonly number[]): void {
  if (!heads.length) return;
  view.dispatch({ effects: heads.map((head) => foldToggle.of({ head })) });
  caretOutOfFold(view);
}

function canFold(state: EditorState, lineStart: number): boolean {
  const { keep, body } = foldTarget(state, lineStart);
  return keep && body !== null;
}

/** Folds or unfolds the line that starts here. */
export function toggleFoldAt(view: EditorView, lineStart: number): void {
  if (isFolded(view.state, lineStart) || canFold(parseToEnd(view), lineStart)) toggle(view, [lineStart]);
}

/** Folds every heading, or every callout that can be folded, except the lines that `exclude` names by their start. */
export function foldAll(view: EditorView, kind: FoldKind, exclude: (lineStart: number) => boolean = () => false): void {
  const state = parseToEnd(view);
  const heads = kind === 'heading' ? headingLines(state) : calloutLines(state);
  toggle(
    view,
    heads.filter((head) => !exclude(head) && !isFolded(view.state, head)),
  );
}

function headingLines(state: EditorState): number[] {
  const starts = topHeadings(state).map(({ from }) => state.doc.lineAt(from).from);
  return starts.filter((start) => headingSection(state, start));
}

function calloutLines(state: EditorState): number[] {
  const starts = new Set<number>();
  syntaxTree(state).iterate({
    enter({ name, from }) {
      if (name === 'Blockquote') starts.add(state.doc.lineAt(from).from);
    },
  });
  return [...starts].filter((start) => isFoldableCallout(state, start));
}

function isFoldableCallout(state: EditorState, lineStart: number): boolean {
  const callout = calloutAt(state, lineStart);
  return callout?.header.foldable === true && callout.body !== null;
}

/** Unfolds the caret's line, or folds the nearest thing that the caret is in. False when there is none. */
export function foldAtCursor(view: EditorView): boolean {
  const state = parseToEnd(view);
  const caret = state.selection.main.head;
  const line = state.doc.lineAt(caret).from;
  const head =
    isFolded(state, line) || canFold(state, line) ? line : (calloutAround(state, caret) ?? sectionAround(state, caret));
  if (head === null) return false;
  toggle(view, [head]);
  return true;
}

function calloutAround(state: EditorState, caret: number): number | null {
  for (let node: SyntaxNode | null = syntaxTree(state).resolveInner(caret, -1); node; node = node.parent) {
    if (node.name !== 'Blockquote') continue;
    const start = state.doc.lineAt(node.from).from;
    if (isFoldableCallout(state, start)) return start;
  }
  return null;
}

function sectionAround(state: EditorState, caret: number): number | null {
  const above = topHeadings(state).filter(({ from }) => from < caret);
  for (const { from } of above.reverse()) {
    const start = state.doc.lineAt(from).from;
    const section = headingSection(state, start);
    if (section && caret >= section.from && caret <= section.to) return start;
  }
  return null;
}

export function unfoldAll(view: EditorView): void {
  const heads: number[] = [];
  view.state.field(foldField, false)?.folded.between(0, view.state.doc.length, (from) => {
    heads.push(from);
  });
  toggle(view, heads);
}
