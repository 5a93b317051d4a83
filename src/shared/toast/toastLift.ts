import { computed, signal } from '@preact/signals';

const footBars = signal(0);

/** Whether buttons stand at the foot of the screen, where a toast would cover them. */
export const isToastLifted = computed(() => footBars.value > 0);

/** The `ref` of a bar of buttons at the foot of the screen: toasts keep clear of it while it is there. */
export function liftToasts(): () => void {
  footBars.value = footBars.peek() + 1;
  return () => {
    footBars.value = footBars.peek() - 1;
  };
}
