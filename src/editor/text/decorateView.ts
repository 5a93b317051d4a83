import type { Extension } from '@codemirror/state';
import { type DecorationSet, type EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';

const showsOtherText = ({ docChanged, viewportChanged }: ViewUpdate) => docChanged || viewportChanged;

/** Decorates the text in view, and again after each update that calls for it. */
export function decorateView(
  decorate: (view: EditorView) => DecorationSet,
  isOutdatedBy: (update: ViewUpdate) => boolean = showsOtherText,
): Extension {
  return ViewPlugin.fromClass(
    class {
      decorations: DecorationSet;

      constructor(view: EditorView) {
        this.decorations = decorate(view);
      }

      update(update: ViewUpdate): void {
        if (isOutdatedBy(update)) this.decorations = decorate(update.view);
      }
    },
    { decorations: (plugin) => plugin.decorations },
  );
}
