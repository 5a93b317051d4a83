import type { EditorView } from '@codemirror/view';
import { isPlainObject, range, whole } from '../../shared/recordRules';
import { ownSelection } from '../text/showsSource';

/** How a note was left. */
export interface ScrollMemory {
  readonly scrollTop: number;
  /** Where the first line in sight begins, in the text. */
  readonly topPos: number;
  /** How many pixels of that line are out of sight. */
  readonly topOffset: number;
  /** The selection. */
  readonly anchor: number;
  readonly head: number;
}

/** How notes were left, by path. */
export const noteScrollMemory = new Map<string, ScrollMemory>();

const pixels = range(-1e9, 1e9);
const position = whole(0, 1e9);

/** A memory that the host kept for the page; null for anything else. */
export function readScrollMemory(kept: unknown): ScrollMemory | null {
  if (!isPlainObject(kept)) return null;
  return {
    scrollTop: pixels(kept.scrollTop, 0),
    topPos: position(kept.topPos, 0),
    topOffset: pixels(kept.topOffset, 0),
    anchor: position(kept.anchor, 0),
    head: position(kept.head, 0),
  };
}

/** Remembers which part of a note is in sight. The remembered selection stays. */
export function saveScrollPosition(path: string, scroller: HTMLElement, view: EditorView): void {
  const { anchor = 0, head = 0 } = noteScrollMemory.get(path) ?? {};
  noteScrollMemory.set(path, { ...partInSight(scroller, view), anchor, head });
}

/** Which part of a text is in sight. */
export function partInSight(scroller: HTMLElement, view: EditorView): Omit<ScrollMemory, 'anchor' | 'head'> {
  const hidden = hiddenAbove(scroller, view);
  const line = view.lineBlockAtHeight(hidden);
  const isInText = line.bottom > hidden;
  return {
    scrollTop: scroller.scrollTop,
    topPos: isInText ? line.from : 0,
    topOffset: isInText ? hidden - line.top : 0,
  };
}

const settleMs = 250;

/**
 * Shows a note as it was left: by its first line in sight, since what is above may have another height now. Done once
 * more when pictures had time to load, unless the user has begun to do something or the caret was sent elsewhere, to a
 * heading. Answers what calls that off.
 */
export function restoreScrollPosition(view: EditorView, scroller: HTMLElement, memory: ScrollMemory): () => void {
  if (memory.topPos <= 0) {
    scroller.scrollTop = memory.scrollTop;
    return () => {};
  }
  const restore = () => {
    const end = view.state.doc.length;
    view.dispatch({
      selection: { anchor: Math.min(memory.anchor, end), head: Math.min(memory.head, end) },
      annotations: ownSelection.of(true),
    });
    scrollLineToTop(view, scroller, Math.min(memory.topPos, end), memory.topOffset);
  };
  restore();
  const { selection } = view.state;
  const timer = setTimeout(() => {
    cancel();
    if (view.state.selection === selection) restore();
  }, settleMs);
  const listening = new AbortController();
  const cancel = () => {
    clearTimeout(timer);
    listening.abort();
  };
  for (const began of ['wheel', 'pointerdown', 'keydown']) {
    scroller.addEventListener(began, cancel, { signal: listening.signal, passive: true });
  }
  return cancel;
}

/**
 * The heights of lines that were never drawn are guesses, which get better as the place comes near: it takes a few goes.
 */
function scrollLineToTop(view: EditorView, scroller: HTMLElement, position: number, offset: number, goes = 5): void {
  const { selection } = view.state;
  view.requestMeasure({
    read: () => view.lineBlockAt(position).top + offset - hiddenAbove(scroller, view),
    write(distance) {
      if (Math.abs(distance) < 1 || goes === 0 || view.state.selection !== selection) return;
      scroller.scrollTop += distance;
      scrollLineToTop(view, scroller, position, offset, goes - 1);
    },
  });
}

/** How many pixels of the text are out of sight above; less than 0 while something stands over it. */
function hiddenAbove(scroller: HTMLElement, view: EditorView): number {
  return scroller.getBoundingClientRect().top - view.documentTop;
}
