import { type Extension, RangeSetBuilder } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { visibleLines } from './visibleLines';

const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

const byFirstLetter = Decoration.line({ attributes: { dir: 'auto' } });

function decorate(view: EditorView): DecorationSet {
  const lines = new RangeSetBuilder<Decoration>();
  for (const { from, text } of visibleLines(view)) {
    if (rightToLeft.test(text.slice(0, 500))) lines.add(from, from, byFirstLetter);
  }
  return lines.finish();
}

const turnLines = ViewPlugin.fromClass(
  class {
    decorations: DecorationSet;

    constructor(view: EditorView) {
      this.decorations = decorate(view);
    }

    update({ view, docChanged, viewportChanged }: ViewUpdate): void {
      if (docChanged || viewportChanged) this.decorations = decorate(view);
    }
  },
  { decorations: (plugin) => plugin.decorations },
);

/** Each line runs in the direction of its own script. Only those that may run from the right are looked at closely. */
export const lineDirections: Extension = [turnLines, EditorView.perLineTextDirection.of(true)];
