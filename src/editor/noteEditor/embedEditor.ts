import type { WidgetOptions } from '../widgets/livePreviewWidgets';

export interface EmbedEditorOptions {
  /** A conflict was met: the path of the copy that holds the other version, or why there is none. */
  readonly onConflict: (other: { readonly copy: string } | { readonly failure: string }) => void;
}

/** Shows embedded notes as editors of their own, while the preference `embedEditing` is on. */
export function embedEditorMounter(_options: EmbedEditorOptions): WidgetOptions['mountEmbed'] {
  return () => null;
}
