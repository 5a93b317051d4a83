import { currentEditorView } from '../currentEditor';

/** The on-screen keyboard takes half of the page: the line that is written on stays in sight. */
export function keepCursorInView(): void {
  const view = currentEditorView();
  if (view?.hasFocus) view.dispatch({ scrollIntoView: true });
}
