import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { canvasSettings } from '../boardSettings';
import { isPenLike } from './editStrokes';

const eraserButton = 5;
const eraserButtonsBit = 32;

const sensed = signal(false);

/** Whether a pen has touched a board since the page was loaded. */
export const penSensed: ReadonlySignal<boolean> = sensed;

/** Whether the pen draws while fingers pan. */
export const penModeActive = computed(() => {
  const { penMode } = canvasSettings.value;
  return penMode === 'on' || (penMode === 'auto' && sensed.value);
});

/** Notices a pen. Some fingers report pressure too, and are none. */
export function sensePen(event: PointerEvent): void {
  if (event.pointerType !== 'touch' && isPenLike(event)) sensed.value = true;
}

/** Whether it is the blunt end of a pen. */
export function isPenEraser({ pointerType, button, buttons }: PointerEvent): boolean {
  return pointerType === 'pen' && (button === eraserButton || (buttons & eraserButtonsBit) !== 0);
}
