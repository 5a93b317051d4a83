import { syntaxTree } from '@codemirror/language';
import { Prec, RangeSetBuilder } from '@codemirror/state';
import { Decoration, type DecorationSet, type EditorView } from '@codemirror/view';
import { highlightTree } from '@lezer/highlight';
import { memoize } from '../../shared/memoize';
import { decorateView } from '../text/decorateView';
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
  decorateView(coloursOf, ({ startState, state, docChanged, viewportChanged }) => {
    return docChanged || viewportChanged || syntaxTree(startState) !== syntaxTree(state);
  }),
);
