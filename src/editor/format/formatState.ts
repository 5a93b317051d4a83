import type { EditorState, Extension } from '@codemirror/state';
import { type ReadonlySignal, signal } from '@preact/signals';
import type { BlockKind } from './blockTypes';

/** A code block: its language in lower case, its range and that of the code in it. */
export interface FenceInfo {
  readonly lang: string;
  readonly from: number;
  readonly to: number;
  readonly bodyFrom: number;
  readonly bodyTo: number;
}

export interface BlockInfo {
  readonly block: BlockKind;
  /** The kind of the callout whose header the line is. */
  readonly callout: string | null;
  readonly fence: FenceInfo | null;
}

/** How the text at the caret is formatted. */
export interface FormatState extends BlockInfo {
  /** Nothing is selected. */
  readonly empty: boolean;
  /** The inline formats around the caret, as `formatBits`. */
  readonly marks: number;
}

const current = signal<FormatState | null>(null);

/** Of the Markdown editor that has the focus; null while none has. */
export const formatState: ReadonlySignal<FormatState | null> = current;

/** Keeps `formatState` true for an editor. */
export function formatStateListener(): Extension {
  return [];
}

/** What kind of block a position is in. */
export function blockAt(_state: EditorState, _position: number): BlockInfo {
  return { block: 'paragraph', callout: null, fence: null };
}
