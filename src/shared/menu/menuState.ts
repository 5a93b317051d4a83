import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { ignoreSecondTap } from '../secondTap';

export interface MenuItem {
  readonly label: string;
  /** An icon value, as `Icon` takes it. */
  readonly icon?: string | undefined;
  /** Shortcut hint, hidden on the phone. */
  readonly kbd?: string | undefined;
  /** True or false makes the item checkable. */
  readonly checked?: boolean | undefined;
  /** One of several checkable items that exclude each other. */
  readonly radio?: boolean | undefined;
  readonly danger?: boolean | undefined;
  readonly disabled?: boolean | undefined;
  /** Entries of a submenu, opened in place of running anything. */
  readonly items?: readonly MenuEntry[] | undefined;
  readonly run?: (() => void) | undefined;
  /** Runs without closing the menu. */
  readonly keepOpen?: boolean | undefined;
  /** Left out on the phone. */
  readonly desktopOnly?: boolean | undefined;
}

interface MenuHeading {
  readonly heading: string;
}

export type MenuEntry = MenuItem | MenuHeading | 'sep';

export type MenuAlign = 'start' | 'end';

export interface OpenMenu {
  readonly x: number;
  readonly y: number;
  /** Called at every render, so that labels and check marks follow what they show. */
  readonly build: () => readonly MenuEntry[];
  readonly align: MenuAlign;
  /** Grows with every opening, so that a new menu never takes over the cursor of the last one. */
  readonly seq: number;
}

/** Space between an element and the menu that belongs to it. */
const menuOffset = 4;

const open = signal<OpenMenu | null>(null);

/** The one open menu. */
export const currentMenu: ReadonlySignal<OpenMenu | null> = open;

/** Whether the menu is used by keys, which need to show where they are. */
export const menuByKeys = signal(false);

export const menuOpen = computed(() => open.value !== null);

let lastSeq = 0;
let focusAfterClosing: HTMLElement | null = null;

/**
 * Opens the menu under an element or at a point, in place of any open one. When it closes, the focus goes back to
 * where it was.
 */
export function openMenu(
  anchor: Element | { readonly x: number; readonly y: number },
  entries: readonly MenuEntry[] | (() => readonly MenuEntry[]),
  options: { readonly align?: MenuAlign } = {},
): void {
  ignoreSecondTap();
  rememberFocus();
  lastSeq += 1;
  open.value = {
    ...placeAt(anchor, options.align ?? 'start'),
    build: typeof entries === 'function' ? entries : () => entries,
    seq: lastSeq,
  };
}

/** Closes the menu and gives the focus back. */
export function closeMenu(): void {
  if (!open.peek()) return;
  ignoreSecondTap();
  open.value = null;
  const target = focusAfterClosing;
  focusAfterClosing = null;
  target?.focus({ preventScroll: true });
}

/** Builds and places the open menu again, after something it shows has changed. */
export function refreshMenu(): void {
  const menu = open.peek();
  if (menu) open.value = { ...menu };
}

/** A menu that replaces another finds the focus in the one that goes: the element from before stays the one to return to. */
function rememberFocus(): void {
  const focused = document.activeElement;
  if (open.peek() && focused?.closest('.orvu-menu')) return;
  focusAfterClosing = focused instanceof HTMLElement ? focused : null;
  // A text always counts as focused by a key.
  menuByKeys.value = focused?.matches('button:focus-visible') === true;
}

function placeAt(anchor: Element | { readonly x: number; readonly y: number }, align: MenuAlign) {
  if (!(anchor instanceof Element)) return { x: anchor.x, y: anchor.y, align: 'start' as const };
  const { left, right, bottom } = anchor.getBoundingClientRect();
  return { x: align === 'end' ? right : left, y: bottom + menuOffset, align };
}
