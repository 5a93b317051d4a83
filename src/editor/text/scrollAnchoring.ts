import { Annotation, MapMode, type Transaction } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { ownSelection, showsSource } from './showsSource';

/*
 * Scroll anchoring: whatever changes above it, the anchor stays where it is on the screen. That is the line that is written
 * on, else the first one in sight.
 */

const scrolls = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY);

/** What scrolls when a text does. */
function scrollerOf({ scrollDOM }: EditorView): Element | null {
  let element: Element | null = scrollDOM;
  while (element && !scrolls(element)) element = element.parentElement;
  return element;
}

/** A line, and where it is to stand: in pixels from the top of the window. */
interface ScrollAnchor {
  readonly position: number;
  readonly top: number;
}

/** An annotation of a new selection: where the line of its caret is to stand, in pixels from the top of the window. */
export const caretLineTop = Annotation.define<number>();

/**
 * An annotation of a transaction that takes drawn lines away. The lines beside them may change their height by that, and not
 * every browser holds the text.
 */
export const letsLinesGo = Annotation.define<true>();

/** The top of a line. CodeMirror measures first what it has drawn since. */
function topOf(view: EditorView, position: number): number {
  view.elementAtHeight(0);
  return view.documentTop + view.lineBlockAt(position).top;
}

/**
 * Scrolls until the anchor stands where it did. Lines that were never drawn have guessed heights, which get better as they
 * come near: it takes a few goes.
 */
function restoreAnchor(view: EditorView, { position, top }: ScrollAnchor): void {
  const scroller = scrollerOf(view);
  for (let goes = 5; scroller && goes > 0; goes--) {
    const distance = topOf(view, position) - top;
    if (Math.abs(distance) < 0.5) return;
    scroller.scrollTop += distance;
  }
}

const ownEdits = ['input', 'delete', 'move', 'undo', 'redo'];

/** The line that must not move when these transactions are applied. Null where the text may follow whoever writes. */
function scrollAnchorOf(transactions: readonly Transaction[], view: EditorView): ScrollAnchor | null {
  const last = transactions.at(-1);
  const { state, hasFocus, viewport } = view;
  if (!last || transactions.some((tr) => tr.scrollIntoView || ownEdits.some((event) => tr.isUserEvent(event))))
    return null;
  const given = last.annotation(caretLineTop);
  if (given !== undefined) return { position: last.newSelection.main.head, top: given };
  const isEdit = transactions.some(({ changes }) => !changes.empty && changes.touchesRange(0, viewport.to));
  // A slow phone hears so late of a tap that CodeMirror no longer knows it for one. Jumps bring an effect that scrolls.
  const isPress = last.selection !== undefined && !last.annotation(ownSelection);
  if (isPress && (last.docChanged || last.effects.length > 0)) return null;
  const isRedrawn = last.annotation(letsLinesGo) || showsSource(state) !== showsSource(last.state);
  if (!isEdit && !isPress && !isRedrawn) return null;
  // The editor around it holds a text that is drawn in another one.
  const scroller = hasFocus || !view.dom.parentElement?.closest('.cm-editor') ? scrollerOf(view) : null;
  if (!scroller) return null;
  const { top, bottom } = scroller.getBoundingClientRect();
  const head = isPress ? last.newSelection.main.head : state.selection.main.head;
  const caretTop = hasFocus || isPress ? topOf(view, head) : -1;
  if (caretTop >= top && caretTop < bottom) return { position: view.lineBlockAt(head).from, top: caretTop };
  const first = view.lineBlockAtHeight(top - view.documentTop);
  return { position: first.from, top: view.documentTop + first.top };
}

/** Applies transactions by `update`, and keeps the text where it is on the screen, unless they are to scroll it. */
export function updateWithScrollAnchor(
  transactions: readonly Transaction[],
  view: EditorView,
  update: () => void,
): void {
  const anchor = scrollAnchorOf(transactions, view);
  update();
  const isPlaced = transactions.some((tr) => tr.annotation(caretLineTop) !== undefined);
  let position: number | null = anchor?.position ?? null;
  for (const { changes } of isPlaced ? [] : transactions) {
    position = position === null ? null : changes.mapPos(position, 1, MapMode.TrackDel);
  }
  if (anchor && position !== null) restoreAnchor(view, { position, top: anchor.top });
}

/** An element whose height has changed, by so many pixels. */
export interface HeightChange {
  readonly element: Element;
  readonly pixels: number;
}

/**
 * Keeps a text where it is on the screen when what stands over it on its page changes its height, such as properties that
 * were added elsewhere. Answers what ends it.
 */
export function anchorOnHeadResize(view: EditorView, page: Element, text: HTMLElement): () => void {
  let { offsetTop } = text;
  const observer = new ResizeObserver(() => {
    const pixels = text.offsetTop - offsetTop;
    offsetTop += pixels;
    const scroller = pixels === 0 ? null : scrollerOf(view);
    // In sight, it grows for whoever has touched it.
    const isOver = scroller && text.getBoundingClientRect().top - pixels <= scroller.getBoundingClientRect().top;
    if (isOver) scroller.scrollTop += pixels;
  });
  observer.observe(page);
  return () => observer.disconnect();
}

/** CodeMirror holds the line that stands so many pixels below the top edge. */
const heldBelowTop = 12;

/** Whether CodeMirror has measured a widget anew, after a scroll, and held the text then. */
function isMeasured(view: EditorView, widget: Element): boolean {
  const { height } = (widget.closest('.cm-line') ?? widget).getBoundingClientRect();
  return Math.abs(view.lineBlockAt(view.posAtDOM(widget)).height - height) < 1;
}

/**
 * Keeps a text where it is on the screen when widgets in it have changed their height, such as a picture that has loaded. To
 * be called before the next paint.
 */
export function anchorOnWidgetResize(view: EditorView, changes: readonly HeightChange[]): void {
  const scroller = scrollerOf(view);
  if (!scroller) return;
  const { top, bottom } = scroller.getBoundingClientRect();
  const { scrollTop } = scroller;
  const boxes = changes
    .map(({ element, pixels }) => ({ element, pixels, bottom: element.getBoundingClientRect().bottom }))
    .filter(({ element, bottom }) => bottom > top + heldBelowTop || !isMeasured(view, element))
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
