import { syntaxTree } from '@codemirror/language';
import { EditorState, RangeSet, RangeValue, StateEffect, StateField, type Transaction } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { moveCarets, type TextRange } from '../text/lineRanges';
import { foldTarget, isCollapsedCallout, newlyCollapsedHeaders } from './foldTargets';

/** Stands at the start of a folded line, and stays there when something is written before it. */
class FoldMark extends RangeValue {
  override readonly point = true;
  override readonly startSide = 1;
  override readonly endSide = 1;
}

const foldMark = new FoldMark();

/** Text that a fold hides, and the start of the line that stays. */
interface FoldedText extends TextRange {
  readonly head: number;
}

export interface Folds {
  readonly folded: RangeSet<FoldMark>;
  /** In the order of their marks. A fold inside a fold is listed, too. */
  readonly hidden: readonly FoldedText[];
  readonly deco: DecorationSet;
}

/** Folds the line that starts at `head`, or unfolds it. */
export const foldToggle = StateEffect.define<{ readonly head: number }>({
  map: ({ head }, changes) => ({ head: changes.mapPos(head, 1) }),
});

const hiddenLines = Decoration.replace({ block: true });

const marksAt = (heads: readonly number[]) => RangeSet.of(heads.map((head) => foldMark.range(head)));

/**
 * What the marks hide. Those whose line can't be folded any more are dropped. Where the text is still to be parsed, what
 * was hidden `before` stays so: a letter typed above must not open it for a moment.
 */
function computeFolds(state: EditorState, marks: RangeSet<FoldMark>, before: readonly FoldedText[] = []): Folds {
  const hiddenBefore = new Map(before.map((text) => [text.head, text]));
  const heads: number[] = [];
  const hidden: FoldedText[] = [];
  let asGiven = true;
  let last = -1;
  for (const mark = marks.iter(); mark.value; mark.next()) {
    const head = state.doc.lineAt(mark.from).from;
    const target = head === last ? null : foldTarget(state, head);
    last = head;
    if (head !== mark.from || !target?.keep) asGiven = false;
    if (!target?.keep) continue;
    heads.push(head);
    const text = target.body ? { head, ...target.body } : hiddenBefore.get(head);
    if (text) hidden.push(text);
  }
  return { folded: asGiven ? marks : marksAt(heads), hidden, deco: hiding(hidden) };
}

/** A fold inside a fold hides nothing more. */
function hiding(hidden: readonly FoldedText[]): DecorationSet {
  let end = -1;
  const outer = hidden.filter(({ from, to }) => {
    if (from <= end) return false;
    end = to;
    return true;
  });
  return Decoration.set(outer.map(({ from, to }) => hiddenLines.range(from, to)));
}

function collapsedCallouts({ doc }: EditorState): number[] {
  const heads: number[] = [];
  let start = 0;
  for (const line of doc.iterLines()) {
    if (isCollapsedCallout(line)) heads.push(start);
    start += line.length + 1;
  }
  return heads;
}

function toggled(marks: RangeSet<FoldMark>, heads: ReadonlySet<number>): RangeSet<FoldMark> {
  const added = new Set(heads);
  // Those that have a mark lose it.
  const left = marks.update({ filter: (mark) => !added.delete(mark) });
  return left.update({ add: [...added].map((head) => foldMark.range(head)), sort: true });
}

/** The mark of a line that is deleted whole would fold the one that takes its place. */
function withoutDeletedLines(marks: RangeSet<FoldMark>, { startState, changes }: Transaction): RangeSet<FoldMark> {
  let left = marks;
  changes.iterChangedRanges((fromA, toA) => {
    const filter = (mark: number) => mark < fromA || startState.doc.lineAt(mark).to >= toA;
    if (toA > fromA && left.size) left = left.update({ filterFrom: fromA, filterTo: toA, filter });
  });
  return left;
}

function marksAfter(marks: RangeSet<FoldMark>, tr: Transaction): RangeSet<FoldMark> {
  let next = marks;
  if (tr.docChanged) {
    next = withoutDeletedLines(marks, tr).map(tr.changes);
    const added = newlyCollapsedHeaders(tr);
    if (added.length) next = next.update({ add: added.map((head) => foldMark.range(head)), sort: true });
  }
  const heads = tr.effects.flatMap((effect) => (effect.is(foldToggle) ? [effect.value.head] : []));
  return heads.length ? toggled(next, new Set(heads)) : next;
}

/** What was hidden and goes on beyond the parsed text, as it lies after an edit. */
function stillUnparsed(hidden: readonly FoldedText[], { state, changes }: Transaction): FoldedText[] {
  const { doc } = state;
  const parsed = syntaxTree(state).length;
  if (parsed >= doc.length) return [];
  return hidden
    .filter(({ to }) => changes.mapPos(to, -1) + 1 >= parsed)
    .map(({ head, from, to }) => ({
      head: changes.mapPos(head, 1),
      from: changes.mapPos(from, 1),
      to: changes.mapPos(to, -1),
    }))
    .filter(({ from, to }) => from <= to && doc.lineAt(from).from === from && doc.lineAt(to).to === to);
}

/** Nobody writes in text that is hidden: a fold opens as soon as a caret stands in it. */
function openAtCarets(folds: Folds, { state, newSelection }: Transaction): Folds {
  const open = new Set<number>();
  for (const { head, from, to } of folds.hidden) {
    if (newSelection.ranges.some((range) => range.head >= from && range.head <= to)) open.add(head);
  }
  if (!open.size) return folds;
  return computeFolds(state, folds.folded.update({ filter: (mark) => !open.has(mark) }), folds.hidden);
}

/** A caret that is moved onto the edge of a fold goes on to the other side of it. */
const stepOverFolds = EditorState.transactionFilter.of((tr) => {
  const folds = tr.startState.field(foldField, false);
  if (!folds?.hidden.length || !tr.selection || tr.docChanged || !tr.isUserEvent('select')) return tr;
  const before = tr.startState.selection.main.head;
  const selection = moveCarets(tr.selection, (caret) => {
    let place = caret;
    folds.deco.between(caret, caret, (from, to) => {
      if (caret === from || caret === to) place = before < from && to < tr.newDoc.length ? to + 1 : from - 1;
    });
    return place;
  });
  return selection ? [tr, { selection }] : tr;
});

/**
 * What is folded in a note. It is part of the editor alone: a note opens with its collapsed callouts folded and nothing
 * else.
 */
export const foldField: StateField<Folds> = StateField.define<Folds>({
  create: (state) => computeFolds(state, marksAt(collapsedCallouts(state))),
  update(folds, tr) {
    const marks = marksAfter(folds.folded, tr);
    if (!marks.size && !folds.folded.size) return folds;
    const isStale = marks !== folds.folded || tr.docChanged || syntaxTree(tr.state) !== syntaxTree(tr.startState);
    const next = isStale ? computeFolds(tr.state, marks, stillUnparsed(folds.hidden, tr)) : folds;
    // A fold may grow over a caret once more is parsed. Whoever folds takes the caret out afterwards.
    const isParsedFurther = isStale && marks === folds.folded;
    return tr.selection || tr.docChanged || isParsedFurther ? openAtCarets(next, tr) : next;
  },
  provide: (field) => [
    EditorView.decorations.from(field, ({ deco }) => deco),
    EditorView.atomicRanges.of((view) => view.state.field(field).deco),
    stepOverFolds,
  ],
});

/** Whether the line that starts exactly here is folded. */
export function isFolded(state: EditorState, lineStart: number): boolean {
  let found = false;
  state.field(foldField, false)?.folded.between(lineStart, lineStart, () => {
    found = true;
    return false;
  });
  return found;
}
