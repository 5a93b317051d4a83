import type { EditorState, Transaction } from '@codemirror/state';
import type { CalloutHeader } from '../dialect/calloutHeader';

export interface FoldRange {
  readonly from: number;
  readonly to: number;
}

/** What a line folds away. */
export interface FoldTarget {
  /** Whether a fold mark on the line still means something. */
  readonly keep: boolean;
  readonly body: FoldRange | null;
}

/** The text below a heading up to the next one of its rank; null for what is no heading or has nothing below it. */
export function headingSection(_state: EditorState, _lineStart: number): FoldRange | null {
  return null;
}

/** Whether a heading starts on the line of `position` that is in no list and no quote. */
export function isHeadingLine(_state: EditorState, _position: number): boolean {
  return false;
}

/** The callout that starts on the line of `position`, and the lines below its header. */
export function calloutAt(
  _state: EditorState,
  _position: number,
): { readonly header: CalloutHeader; readonly body: FoldRange | null } | null {
  return null;
}

export function foldTarget(_state: EditorState, _lineStart: number): FoldTarget {
  return { keep: false, body: null };
}

/** Whether a line reads "> [!tip]-", which is folded when the note opens. */
export function isCollapsedCallout(_line: string): boolean {
  return false;
}

/** Starts of the lines that an edit has turned into headers of collapsed callouts. */
export function newlyCollapsedHeaders(_tr: Transaction): number[] {
  return [];
}
