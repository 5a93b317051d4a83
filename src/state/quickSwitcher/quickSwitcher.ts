import { batch, type ReadonlySignal, signal } from '@preact/signals';

export type QuickSwitcherMode = 'files' | 'commands' | 'search';

const mode = signal<QuickSwitcherMode | null>(null);
let focusedBefore: Element | null = null;

/** The open quick switcher; null while it is closed. While it is open, no screen takes the focus. */
export const quickSwitcherState: ReadonlySignal<QuickSwitcherMode | null> = mode;

/** What is typed into the switcher, and its highlighted row; whoever draws it writes them. */
const quickSwitcherQuery = signal('');
const quickSwitcherCursor = signal(0);

export function openQuickSwitcher(opened: QuickSwitcherMode): void {
  focusedBefore = document.activeElement;
  batch(() => {
    mode.value = opened;
    quickSwitcherQuery.value = '';
    quickSwitcherCursor.value = 0;
  });
}

/** The focus goes back to where it was. */
export function closeQuickSwitcher(): void {
  mode.value = null;
  if (focusedBefore instanceof HTMLElement) focusedBefore.focus();
  focusedBefore = null;
}
