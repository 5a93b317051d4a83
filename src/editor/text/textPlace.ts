import { Annotation, MapMode, type Transaction } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { showsSource } from './showsSource';

/*
 * The text that somebody looks at stays where it is on the screen, whatever changes above it: the line that is written on,
 * else the first one in sight.
 */

const scrolls = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY);

/** What scrolls when a text does. */
function scrollerOf({ scrollDOM }: EditorView): Element | null {
  let element: Element | null = scrollDOM;
  while (element && !scrolls(element)) element = element.parentElement;
  return element;
}

/** Where a line is to stand, in pixels from the top of the window. */
interface HeldLine {
  readonly position: number;
  readonly top: number;
}

/** With the caret of a selection: puts its line there. */
export const lineStandsAt = Annotation.define<number>();

/** The top of a line. CodeMirror measures first what it has drawn since. */
function topOf(view: EditorView, position: number): number {
  view.elementAtHeight(0);
  return view.documentTop + view.lineBlockAt(position).top;
}

/** Lines that were never drawn have guessed heights, which get better as they come near: it takes a few goes. */
function putBack(view: EditorView, { position, top }: HeldLine): void {
  const scroller = scrollerOf(view);
  for (let goes = 5; scroller && goes > 0; goes--) {
    const distance = topOf(view, position) - top;
    if (Math.abs(distance) < 0.5) return;
    scroller.scrollTop += distance;
  }
}

const ownEdits = ['input', 'delete', 'move', 'undo', 'redo'];

/** What must not move when these transactions are applied. Null where the text may follow whoever writes. */
function heldLine(transactions: readonly Transaction[], view: EditorView): HeldLine | null {
  const last = transactions.at(-1);
  const { state, hasFocus, viewport } = view;
  if (!last || transactions.some((tr) => tr.scrollIntoView || ownEdits.some((event) => tr.isUserEvent(event))))
    return null;
  const given = last.annotation(lineStandsAt);
  if (given !== undefined) return { position: last.newSelection.main.head, top: given };
  const isEdit = transactions.some(({ changes }) => !changes.empty && changes.touchesRange(0, viewport.to));
  // A slow phone hears so late of a tap that CodeMirror no longer knows it for one. Jumps bring an effect that scrolls.
  const isPress = last.selection !== undefined;
  if (isPress && (last.docChanged || last.effects.length > 0)) return null;
  if (!isEdit && !isPress && showsSource(state) === showsSource(last.state)) return null;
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

/** Applies transactions by `update`, and leaves in its place what they are not about. */
export function updateInPlace(transactions: readonly Transaction[], view: EditorView, update: () => void): void {
  const held = heldLine(transactions, view);
  update();
  const isPlaced = transactions.some((tr) => tr.annotation(lineStandsAt) !== undefined);
  let position: number | null = held?.position ?? null;
  for (const { changes } of isPlaced ? [] : transactions) {
    position = position === null ? null : changes.mapPos(position, 1, MapMode.TrackDel);
  }
  if (held && position !== null) putBack(view, { position, top: held.top });
}

/** Something drawn whose height has changed, by so many pixels. */
export interface Growth {
  readonly element: Element;
  readonly pixels: number;
}

/** Does the same for what stands over a text on its page, such as properties that were added elsewhere. Answers what ends it. */
export function holdBelow(view: EditorView, page: Element, text: HTMLElement): () => void {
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

/** Does the same when something above has got higher by itself, such as a picture that has loaded. To be called before the next paint. */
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
