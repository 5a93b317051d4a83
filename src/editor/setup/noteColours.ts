import { syntaxTree } from '@codemirror/language';
import { Prec, RangeSetBuilder } from '@codemirror/state';
import { Decoration, type DecorationSet, type EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { highlightTree } from '@lezer/highlight';
import { memoize } from '../../shared/memoize';
import { topNodes } from '../text/topNodes';
import { editorHighlightStyle } from './highlightStyle';

const markOf = memoize((classes: string) => Decoration.mark({ class: classes }));

function coloursOf({ state, visibleRanges }: EditorView): DecorationSet {
  const set = new RangeSetBuilder<Decoration>();
  for (const { from, to } of visibleRanges) {
    for (const { from: start, to: end, tree } of topNodes(syntaxTree(state), from, to)) {
      if (!tree) continue;
      const add = (a: number, b: number, classes: string) => set.add(start + a, start + b, markOf(classes));
      highlightTree(tree, editorHighlightStyle, add, Math.max(0, from - start), Math.min(end, to) - start);
    }
  }
  return set.finish();
}

/** Gives the words of a note their classes. What the editor brings for that takes longer the more text stands before them. */
export const noteColours = Prec.high(
  ViewPlugin.fromClass(
    class {
      decorations: DecorationSet;

      constructor(view: EditorView) {
        this.decorations = coloursOf(view);
      }

      update({ view, startState, state, docChanged, viewportChanged }: ViewUpdate): void {
        const isSame = !docChanged && !viewportChanged && syntaxTree(startState) === syntaxTree(state);
        if (!isSame) this.decorations = coloursOf(view);
      }
    },
    { decorations: (plugin) => plugin.decorations },
  ),
);
