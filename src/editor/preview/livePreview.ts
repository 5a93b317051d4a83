import type { Extension } from '@codemirror/state';
import type { LinkNavigation } from '../../state/followNoteLink';

/** What the preview of a note has to know of the note and its place. */
export interface PreviewOptions {
  /** The note's own path. */
  readonly path: string;
  /** The file that a link text leads to, or null. */
  readonly resolve: (target: string) => string | null;
  readonly onNavigate: (target: string, navigation: LinkNavigation) => void;
}

/** Shows a note as it reads, and the source of each line that the selection touches. Comes before the widgets. */
export function livePreviewDecorations(_options: PreviewOptions): Extension {
  return [];
}
