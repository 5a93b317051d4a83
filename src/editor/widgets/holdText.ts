import type { EditorView } from '@codemirror/view';

/** A drawing whose height has changed, by so many pixels. */
export interface Growth {
  readonly element: Element;
  readonly pixels: number;
}

const scrolls = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY);

/** What scrolls when a text does. */
export function scrollerOf({ scrollDOM }: EditorView): Element | null {
  let element: Element | null = scrollDOM;
  while (element && !scrolls(element)) element = element.parentElement;
  return element;
}

/**
 * Leaves the text where it is when something above it has got higher, such as a picture that has loaded: the line that
 * is written on, else what is read at the top of the screen. To be called before the next paint.
 */
export function holdText(view: EditorView, growths: readonly Growth[]): void {
  const scroller = scrollerOf(view);
  if (!scroller) return;
  const { top, bottom } = scroller.getBoundingClientRect();
  const { scrollTop } = scroller;
  const boxes = growths
    .map(({ element, pixels }) => ({ pixels, bottom: element.getBoundingClientRect().bottom }))
    .sort((a, b) => a.bottom - b.bottom);

  // CodeMirror learns of the new heights here. At times it holds the text by itself.
  view.requestMeasure();
  const caret = view.coordsAtPos(view.state.selection.main.head);
  const caretTop = view.hasFocus && caret ? caret.top + scroller.scrollTop - scrollTop : -1;

  let growth = 0;
  let aboveTop = 0;
  let aboveCaret = 0;
  for (const box of boxes) {
    growth += box.pixels;
    if (box.bottom - growth <= top) aboveTop = growth;
    if (box.bottom <= caretTop) aboveCaret = growth;
  }
  const wasCaretSeen = caretTop - aboveCaret >= top && caretTop - aboveCaret < bottom;
  scroller.scrollTop = scrollTop + (wasCaretSeen ? aboveCaret : aboveTop);
}
