import { computed, type ReadonlySignal, signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { ignoreSecondTap } from '../secondTap';
import type { AnchorEdges, PopoverAlign, PopoverSide } from './placePopover';

export interface PopoverOptions {
  /** Lets the opener tell whether the open popover is its own. */
  readonly id?: string;
  /** Accessible name. */
  readonly label?: string;
  readonly align?: PopoverAlign;
  readonly side?: PopoverSide;
  /** All classes of the panel. */
  readonly class?: string;
}

export interface PopoverRequest extends PopoverOptions {
  readonly anchor: AnchorEdges;
  /** The dialog that the popover was opened out of. */
  readonly dialog: Element | null;
  /** Called at every render, so that the content follows what it shows. */
  readonly render: () => ComponentChildren;
  readonly seq: number;
}

const open = signal<PopoverRequest | null>(null);

/** The one open popover. */
export const currentPopover: ReadonlySignal<PopoverRequest | null> = open;

export const popoverOpen = computed(() => open.value !== null);
export const openPopoverId = computed(() => open.value?.id ?? null);

let lastSeq = 0;
let anchorElement: HTMLElement | null = null;

/** Opens a panel at a control, in place of any open one. When it closes, the focus goes to the control. */
export function openPopover(anchor: HTMLElement, render: () => ComponentChildren, options: PopoverOptions = {}): void {
  ignoreSecondTap();
  anchorElement = anchor;
  lastSeq += 1;
  open.value = {
    ...options,
    anchor: anchor.getBoundingClientRect(),
    dialog: anchor.closest('.orvu-modal'),
    render,
    seq: lastSeq,
  };
}

export function closePopover(): void {
  if (!open.peek()) return;
  ignoreSecondTap();
  open.value = null;
  const anchor = anchorElement;
  anchorElement = null;
  anchor?.focus({ preventScroll: true });
}

/** Places the open popover again, at where its control is now. */
export function refreshPopover(): void {
  const popover = open.peek();
  if (!popover || !anchorElement?.isConnected) return;
  open.value = { ...popover, anchor: anchorElement.getBoundingClientRect() };
}

/**
 * Whether a press there leaves the popover open: it hit the popover itself, a menu or dialog that was opened from it, or
 * the toast about what was done in it. The dialog that the popover was opened out of lies behind it, like a page, and so
 * does that dialog's scrim.
 */
export function popoverHolds(target: Element): boolean {
  const overlay = target.closest('[data-orvu-popover], .orvu-menu, .orvu-modal, .orvu-scrim, .orvu-toast');
  const dialog = open.peek()?.dialog;
  return overlay !== null && overlay !== dialog && overlay !== dialog?.previousElementSibling;
}
