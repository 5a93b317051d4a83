import { writtenEditorView } from '../writtenEditor';

/**
 * The on-screen keyboard takes half of the page: the line that is written on stays in sight. It comes up with the tap that
 * sets the caret, and an editor hears of its new caret a little later than of the new size. Changed before that, it would
 * put the old one back.
 */
export function keepCursorInView(): void {
  requestAnimationFrame(() => setTimeout(scrollToCursor));
}

function scrollToCursor(): void {
  const view = writtenEditorView();
  if (view?.hasFocus) view.dispatch({ scrollIntoView: true });
}
