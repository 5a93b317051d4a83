import { ensureSyntaxTree, syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { toast } from '../../shared/toast/toast';
import { headingSlug } from '../dialect/headingSlug';
import { markdownNodeNames } from '../dialect/nodeNames';

const headingName = /^(?:ATX|Setext)Heading/;
const parseMs = 100;

/** Where the heading or the block begins that a link names: "Clay" or "^worms". Null when the note has none. */
function placeInNote(state: EditorState, anchor: string): number | null {
  const tree = ensureSyntaxTree(state, state.doc.length, parseMs) ?? syntaxTree(state);
  const slug = headingSlug(anchor);
  let place: number | null = null;
  tree.iterate({
    enter({ name, from, to }) {
      const isPlace = anchor.startsWith('^')
        ? name === markdownNodeNames.blockId && state.sliceDoc(from, to) === anchor
        : headingName.test(name) && headingSlug(state.sliceDoc(from, to)) === slug;
      if (isPlace) place ??= state.doc.lineAt(from).from;
      return place === null;
    },
  });
  return place;
}

/** Takes the caret to the heading or block that a link of the note names. */
export function showPlaceInNote(view: EditorView, anchor: string): void {
  const place = placeInNote(view.state, anchor);
  if (place === null) {
    toast(`This note has no “${anchor}”`);
    return;
  }
  const effects = EditorView.scrollIntoView(place, { y: 'start' });
  view.dispatch({ selection: { anchor: place }, effects, userEvent: 'select' });
}
