import { type EditorState, StateEffect, StateField } from '@codemirror/state';

/** Tells where the line ends begin that a tap has put below a note. */
export const putLineBelow = StateEffect.define<number>();

/** Where the line below a note begins that a tap has put there; -1 where none has. */
export const lineBelow = StateField.define<number>({
  create: () => -1,
  update(place, { effects, changes }) {
    const put = effects.find((effect) => effect.is(putLineBelow));
    return put?.value ?? (place < 0 ? -1 : changes.mapPos(place, 1));
  },
});

/** The text as it belongs into a file, which gets the line below with the first words on it. */
export function textForFile(state: EditorState): string {
  const place = state.field(lineBelow, false) ?? -1;
  return place < 0 || state.sliceDoc(place).trim() !== '' ? state.doc.toString() : state.sliceDoc(0, place);
}
