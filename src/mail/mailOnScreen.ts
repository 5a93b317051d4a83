import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { leafViewKind, leaves, panes } from '../state/leaves';

const visible = signal(true);

export const pageVisible: ReadonlySignal<boolean> = visible;

/** Whether somebody is looking at mail. */
export const mailOnScreen = computed(
  () =>
    visible.value &&
    panes.value.some(({ activeLeafId }) => leafViewKind(leaves.value.get(activeLeafId) ?? null) === 'mail'),
);

/** Keeps `pageVisible` true to the document, until the returned function is called. */
export function watchPageVisibility(): () => void {
  const update = () => {
    visible.value = !document.hidden;
  };
  update();
  document.addEventListener('visibilitychange', update);
  return () => document.removeEventListener('visibilitychange', update);
}
