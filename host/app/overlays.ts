import { computed } from '@preact/signals';
import { closeDialog, dialogOpen } from '../../src/shared/dialog/dialogState';
import { closeMenu, menuOpen } from '../../src/shared/menu/menuState';
import { closePictureQuestion, pictureQuestion } from './pictureChoice';

/** What the app itself lays over everything, in the order in which "back" closes it. */
const overlays = [
  { isOpen: menuOpen, close: closeMenu },
  { isOpen: dialogOpen, close: closeDialog },
  { isOpen: computed(() => pictureQuestion.value !== null), close: closePictureQuestion },
];

/** Whether a menu or a question of the app is open. Those of the page are its own. */
export const isOverlaid = computed(() => overlays.some(({ isOpen }) => isOpen.value));

/** Closes one; false when there is none. */
export function closeOverlay(): boolean {
  const open = overlays.find(({ isOpen }) => isOpen.peek());
  open?.close();
  return open !== undefined;
}
