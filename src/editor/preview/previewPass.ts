import { Decoration, type DecorationSet, type EditorView } from '@codemirror/view';
import type { PreviewOptions } from './livePreview';

export interface PreviewDecorations {
  readonly deco: DecorationSet;
  /** Those of them that the caret never enters. */
  readonly atoms: DecorationSet;
}

/** What the visible lines of a note look like. */
export function buildPreviewDecorations(_view: EditorView, _options: PreviewOptions): PreviewDecorations {
  return { deco: Decoration.none, atoms: Decoration.none };
}
