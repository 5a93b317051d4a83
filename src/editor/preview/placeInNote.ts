import { ensureSyntaxTree, syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { toast } from '../../shared/toast/toast';
import { headingSlug } from '../dialect/headingSlug';
import { markdownNodeNames } from '../dialect/nodeNames';

const headingName = /^(?:ATX|Setext)Heading/;

/** A note that has just been opened is hardly read yet, and a link must not be told that its heading isn't there. */
const parseMs = 5000;

/** Where the heading or the block begins that a link names: "Clay" or "^worms". Null when the note has none. */
function placeInNote(state: EditorState, anchor: string): number | null {
  const tree = ensureSyntaxTree(state, state.doc.length, parseMs) ?? syntaxTree(state);
  const isBlock = anchor.startsWith('^');
  const places: { readonly name: string; readonly from: number }[] = [];
  tree.iterate({
    enter({ name, from, to }) {
      if (isBlock ? name !== markdownNodeNames.blockId : !headingName.test(name)) return;
      const text = state.sliceDoc(from, to);
      places.push({ name: isBlock ? text : headingSlug(text), from: state.doc.lineAt(from).from });
    },
  });
  const named = (name: string, after = -1) => places.find((place) => place.name === name && place.from > after)?.from;
  if (isBlock) return named(anchor) ?? null;
  // "Soil#Clay" is the heading "Clay" below "Soil", unless one has all of that for its text.
  const path = anchor.split('#').map(headingSlug);
  const below = path.reduce<number | undefined>((after, name) => named(name, after ?? Number.POSITIVE_INFINITY), -1);
  return named(headingSlug(anchor)) ?? below ?? named(path.at(-1) ?? '') ?? null;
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
