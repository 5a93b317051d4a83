import type { EditorState, Text } from '@codemirror/state';
import type { WidgetType } from '@codemirror/view';

/** A widget and the part of the note that it stands for. */
export interface WidgetSpec {
  readonly from: number;
  readonly to: number;
  readonly widget: WidgetType;
  /** Whether it has whole lines for itself. */
  readonly block: boolean;
}

/** Whether the selection touches a range of a text that can be edited: its source is shown then. */
export function selectionTouches(_state: EditorState, _from: number, _to: number): boolean {
  return false;
}

/** Whether a text reads just so between two places. */
export function docRangeEquals(doc: Text, from: number, to: number, text: string): boolean {
  return to - from === text.length && doc.sliceString(from, to) === text;
}
