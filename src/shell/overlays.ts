import { effect, signal } from '@preact/signals';
import { sendHostEvent } from '../bridge/hostCall';
import { closeDialog, dialogOpen } from '../shared/dialog/dialogState';
import { takeInnerBack } from '../shared/innerBack';
import { closeMenu, menuOpen } from '../shared/menu/menuState';
import { closePopover, popoverOpen } from '../shared/popover/popoverState';
import { closeIconPicker, iconPickerTarget } from '../state/explorer/iconPicker';
import { closeIconCrop, iconCropRequest } from '../state/explorer/vaultIcon';
import { cancelFilePick, filePickerOpen } from '../state/fileChooser';
import { closeLastPeek, peeks } from '../state/peeks/peeks';
import { closeTaskSheet, taskSheetOpen } from '../tasks/detail/openTaskDetail';

interface Overlay {
  readonly isOpen: () => boolean;
  /** Closes one: a question under another stays open. */
  readonly close: () => void;
}

/** The picture or diagram that an element of a note shows over the whole page. */
const enlarged = signal<HTMLElement | null>(null);

function findEnlarged(): void {
  enlarged.value = document.querySelector<HTMLElement>(
    '[data-orvu-role="diagram-overlay"], [data-orvu-role="lightbox"][open]',
  );
}

function closeEnlarged(): void {
  const element = enlarged.peek();
  enlarged.value = null;
  if (element instanceof HTMLDialogElement) element.close();
  else element?.click();
}

/** Everything that can lie over a surface, in the order in which "back" closes it. */
const overlayList: readonly Overlay[] = [
  { isOpen: () => enlarged.value !== null, close: closeEnlarged },
  { isOpen: () => menuOpen.value, close: closeMenu },
  { isOpen: () => dialogOpen.value, close: closeDialog },
  { isOpen: () => filePickerOpen.value, close: cancelFilePick },
  { isOpen: () => iconCropRequest.value !== null, close: closeIconCrop },
  { isOpen: () => iconPickerTarget.value !== null, close: closeIconPicker },
  { isOpen: () => popoverOpen.value, close: closePopover },
  { isOpen: () => taskSheetOpen.value, close: closeTaskSheet },
  { isOpen: () => peeks.value.length > 0, close: closeLastPeek },
];

/**
 * What "back" means before it leaves the screen: it closes the topmost overlay, else takes a step within the screen. Answers
 * whether there was any; no event tells of such steps.
 */
export function dismissOverlay(): boolean {
  const overlay = overlayList.find(({ isOpen }) => isOpen());
  overlay?.close();
  return overlay !== undefined || takeInnerBack();
}

/** Closes all of them, each question answered with "no": nothing asked about one surface may stay over the next. */
export function closeOverlays(): void {
  for (const overlay of overlayList) {
    while (overlay.isOpen()) overlay.close();
  }
}

/** Tells the host when the first overlay opens and when the last one closes; once at the start, too. */
export function startOverlayEvents(): void {
  document.addEventListener('orvu-overlay', findEnlarged);
  let told: boolean | null = null;
  effect(() => {
    const open = overlayList.some((overlay) => overlay.isOpen());
    if (open === told) return;
    told = open;
    sendHostEvent('overlay', { open });
  });
}
