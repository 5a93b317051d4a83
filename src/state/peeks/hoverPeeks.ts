import { computed, signal } from '@preact/signals';
import { preferences } from '../settings/preferences';
import { closeUnpinnedPeeks, openPeek, type Peek, peeks } from './peeks';
import type { PeekAnchor } from './placePeek';

/** Time for the pointer to get from a link to its window. */
const closeDelayMs = 200;
const closeDelayAfterWindowMs = 120;

const enteredId = signal<string | null>(null);
let pendingClose: { readonly timer: ReturnType<typeof setTimeout>; readonly deadline: number } | null = null;
let pendingOpen: ReturnType<typeof setTimeout> | undefined;

/** The open window under the pointer, or null. */
export const hoveredPeekId = computed(() => peeks.value.find(({ id }) => id === enteredId.value)?.id ?? null);

/** Closes the unpinned windows after a while, unless the pointer is over a window by then. The earliest wish holds. */
export function schedulePeekClose(delayMs = closeDelayMs): void {
  const deadline = Date.now() + delayMs;
  if (pendingClose && pendingClose.deadline <= deadline) return;
  cancelPeekClose();
  const timer = setTimeout(() => {
    pendingClose = null;
    if (!document.querySelector('.orvu-peek:hover')) closeUnpinnedPeeks();
  }, delayMs);
  pendingClose = { timer, deadline };
}

export function cancelPeekClose(): void {
  clearTimeout(pendingClose?.timer);
  pendingClose = null;
}

/** The pointer has come over a window. */
export function enterPeek(id: string): void {
  enteredId.value = id;
  cancelPeekClose();
}

export function leavePeek(id: string): void {
  if (enteredId.peek() === id) enteredId.value = null;
  schedulePeekClose(closeDelayAfterWindowMs);
}

/** Whether hovering may open a peek; `modHeld` is Meta or Control. */
export function hoverPreviewWanted(modHeld: boolean): boolean {
  const { hoverPreview } = preferences.peek();
  return hoverPreview === 'hover' || (hoverPreview === 'mod' && modHeld);
}

/** Opens a peek once the pointer has rested for as long as the user wants. */
export function scheduleHoverPeek(kind: Peek['kind'], target: string, anchor: PeekAnchor): void {
  cancelPeekClose();
  cancelHoverPeek();
  pendingOpen = setTimeout(() => openPeek(kind, target, anchor), preferences.peek().hoverDelayMs);
}

export function cancelHoverPeek(): void {
  clearTimeout(pendingOpen);
}

/** The pointer is no longer over what asked for a peek. */
export function endHover(): void {
  cancelHoverPeek();
  schedulePeekClose();
}

/** To be spread on a row of a list, which then shows its file when hovered. */
export function rowPeekHandlers(path: string, kind: Peek['kind'] = 'note') {
  return {
    onPointerEnter({ currentTarget, metaKey, ctrlKey }: PointerEvent): void {
      if (!preferences.peek().hoverPreviewRows || !hoverPreviewWanted(metaKey || ctrlKey)) return;
      if (currentTarget instanceof Element) scheduleHoverPeek(kind, path, currentTarget.getBoundingClientRect());
    },
    onPointerLeave: endHover,
  };
}
