import { type Extension, RangeSetBuilder } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { visibleLines } from './visibleLines';

/** What may stand before the first word of a line: "> - [x] ", "[!tip]- ", "[[Name|". */
const openingMarks = /^(?:[^\p{L}[]|\[\[[^\]|]*\||\[!?[\w\s-]?\]|\[![\w-]+\]|\[)*/u;
const rightToLeft = /^[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** A line runs as its first word does. Marks count for nothing: they come and go with the caret. */
export function runsFromRight(line: string): boolean {
  return rightToLeft.test(line.slice(0, 500).replace(openingMarks, ''));
}

const fromRight = Decoration.line({ attributes: { dir: 'rtl' } });

function decorate(view: EditorView): DecorationSet {
  const lines = new RangeSetBuilder<Decoration>();
  for (const { from, text } of visibleLines(view)) {
    if (runsFromRight(text)) lines.add(from, from, fromRight);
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

/** Each line runs in the direction of its own script. */
export const lineDirections: Extension = [turnLines, EditorView.perLineTextDirection.of(true)];
