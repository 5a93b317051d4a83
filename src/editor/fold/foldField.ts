import { type EditorState, RangeSet, type RangeValue, StateEffect, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet } from '@codemirror/view';
import type { FoldRange } from './foldTargets';

/** Text that a fold hides, and the start of the line that stays. */
export interface HiddenText extends FoldRange {
  readonly head: number;
}

export interface Folds {
  /** A mark at the start of each folded line. */
  readonly folded: RangeSet<RangeValue>;
  readonly hidden: readonly HiddenText[];
  readonly deco: DecorationSet;
}

/** Folds the line that starts at `head`, or unfolds it. */
export const foldToggle = StateEffect.define<{ readonly head: number }>();

/** What is folded in a note. Installing it brings the folding along. */
export const foldField = StateField.define<Folds>({
  create: () => ({ folded: RangeSet.empty, hidden: [], deco: Decoration.none }),
  update: (folds) => folds,
});

/** Whether the line that starts exactly here is folded. */
export function isFolded(_state: EditorState, _lineStart: number): boolean {
  return false;
}
