import { EditorView } from '@codemirror/view';

/**
 * Writes what is typed over a selection. Chromium 156 takes the widgets in it for the end of a line, and breaks the text
 * there. What a keyboard composes is left to Chromium. Remove once "what is typed over drawn marks …" in
 * writingKeys.test.ts passes without it.
 */
export const typeOver = EditorView.domEventHandlers({
  beforeinput({ inputType, data: text, cancelable }, view) {
    const { state, composing } = view;
    const { main, ranges } = state.selection;
    if (inputType !== 'insertText' || !text || !cancelable || composing) return false;
    if (state.readOnly || main.empty || ranges.length > 1) return false;
    const write = () => state.update(state.replaceSelection(text), { userEvent: 'input.type', scrollIntoView: true });
    const handlers = state.facet(EditorView.inputHandler);
    if (!handlers.some((handle) => handle(view, main.from, main.to, text, write))) view.dispatch(write());
    return true;
  },
});
