import type { EditorView } from '@codemirror/view';

export type BlockKind =
  | 'h1'
  | 'h2'
  | 'h3'
  | 'h4'
  | 'h5'
  | 'h6'
  | 'code'
  | 'table'
  | 'math'
  | 'frontmatter'
  | 'callout'
  | 'task'
  | 'bullet'
  | 'ordered'
  | 'quote'
  | 'paragraph';

/** Makes the selected lines headings, list items and so on. False when they are that already. */
export function setBlockType(_view: EditorView, _kind: BlockKind): boolean {
  return false;
}

/** Gives the callout whose header is on the line of `position` another kind, or makes a callout of the line. */
export function setCalloutType(view: EditorView, _kind: string, _position = view.state.selection.main.head): boolean {
  return true;
}

/** Moves the selected lines one step in, or out. */
export function indentLines(_view: EditorView, _outdent: boolean): boolean {
  return false;
}
